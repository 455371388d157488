import { addedRow } from '@/common/records/addedRow'
import type { Change } from '@/common/records/action'
import { setsOnly } from '@/common/records/recordChange'
import { removedRow } from '@/common/records/removedRow'
import { requests } from '@/common/requests/backend'
import { rowsOf } from '@/common/requests/reply'
import { ownCompanyId } from '@/common/session/recyclingAccount'
import { sameCode } from '@/common/values/codes'
import type { Figure } from '@/recycle/orders/records'
import { callTransfers } from '@/recycle/transfers/calls'
import type { DriverForm } from './form'

export interface TransportDriver {
  carId?: string
  /** The driver's own account, and the company that it drives for. */
  carUserId?: string
  carRecordId?: string
  carImgId?: string | number
  carDriverName?: string
  carDriverMobile?: string
  carNo?: string
  carDept?: string
  totalTransferTime?: Figure
}

export const readDrivers = async () => rowsOf(await callTransfers<TransportDriver[]>('getDriverList', { page: 0 }))

export const readDriver = async (carId: string) =>
  rowsOf(await callTransfers<TransportDriver[]>('getDriverList', { page: 0, carId })).at(0)

const companyOf = (driver: TransportDriver) => driver.carRecordId || ownCompanyId()

/**
 * Adds a driver, or changes a stored one.
 *
 * @param form is read as the request goes out
 */
export function saveDriver(form: DriverForm, driver: TransportDriver): Change {
  const { carId } = driver
  const send = () =>
    callTransfers('addDriver', {
      ...(carId ? { type: 2, carId } : { type: 1 }),
      carRecordId: companyOf(driver),
      ...form,
    })
  if (carId) return { record: setsOnly(`driver ${carId}`, form), send }

  const marks = ['carDriverName', 'carDriverMobile', 'carDept', 'carNo'] as const
  const isThisOne = (row: TransportDriver) => marks.every(name => sameCode(row[name], form[name]))
  const record = addedRow({
    name: 'new driver',
    listedOn: '/recycle/pages/myCenter/ransportDriver',
    readRows: readDrivers,
    idOf: row => row.carId,
    isThisOne,
  })
  return { record, send }
}

export const deleteDriver = (driver: TransportDriver): Change => ({
  record: removedRow(`driver ${driver.carId}`, readDrivers, ({ carId }) => sameCode(carId, driver.carId)),
  send: () =>
    requests.recycling('baseRecordWebController/deleteTransportUser', {
      recordId: companyOf(driver),
      driverUserId: driver.carUserId,
      carId: driver.carId,
    }),
})
