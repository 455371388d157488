import type { Change } from '@/common/records/action'
import { setsOnly } from '@/common/records/recordChange'
import { addedRow } from '@/common/records/addedRow'
import { requests } from '@/common/requests/backend'
import { sameCode } from '@/common/values/codes'
import { rowsOf } from '@/common/requests/reply'
import { companyId, ownCompanyId, ownUserId, recyclingPlatform } from '@/common/session/recyclingAccount'
import type { RecyclerChoice } from '../units/units'
import { canEdit, entriesOf, selfFiled, type ChannelEntries } from './channels'

export async function readSuppliers(supplierInfo: string, sysPlatformStrList: string) {
  const fields = { supplierInfo, sysPlatformStrList, provinceRecordId: companyId() }
  return rowsOf(await requests.recycling<RecyclerChoice[]>('BaseRecordInfoService/queryHswdSupplerList', fields))
}

/** Whom the user can take batteries in from: units of the platform, and the channels that its company has filed. */
export const readChannels = (supplierInfo: string) =>
  readSuppliers(supplierInfo, recyclingPlatform() === 'HSWD' ? 'HSWD' : 'SCZX,JZZYD,HSWD')

/** The channels that the user's company has filed. */
const readOwnChannels = async () => (await readChannels('')).filter(canEdit)

/** The entries of a stored channel as it stands now. */
export async function readChannel(dgId: string) {
  const channel = (await readOwnChannels()).find(row => sameCode(row.dgId, dgId))
  return channel && entriesOf(channel)
}

interface DealerBatterySupplier extends Omit<ChannelEntries, 'areaAddress'> {
  dgDealerId: string
  dgBatteryUserId: string
  dgType: string
}

/** @param entries are read as the request goes out */
export function saveChannel(entries: ChannelEntries): Change {
  function typed() {
    const { dgIsDept, dgName, dgAreaId, dgContactName, dgMobile, dgAddress } = entries
    return { dgIsDept, dgName, dgAreaId, dgContactName, dgMobile, dgAddress }
  }
  const supplier = (): DealerBatterySupplier => ({
    dgId: entries.dgId,
    ...typed(),
    dgDealerId: ownCompanyId(),
    dgBatteryUserId: ownUserId(),
    dgType: selfFiled,
  })
  const send = () =>
    requests.sale('/couponService/addDealerBatterySupplier', {
      saleDealerBatterySupplier: JSON.stringify(supplier()),
      platform: 'HSWD',
    })
  if (entries.dgId) return { record: setsOnly(`channel ${entries.dgId}`, 'forms'), send }

  const isThisOne = (row: RecyclerChoice) =>
    Object.entries(typed()).every(([name, value]) => sameCode(row[name as keyof RecyclerChoice], value))
  const record = addedRow({
    name: 'new channel',
    listedOn: 'below',
    readRows: readOwnChannels,
    idOf: row => row.dgId,
    isThisOne,
  })
  return { record, send }
}
