import type { Change } from '@/common/records/action'
import { addedRow } from '@/common/records/addedRow'
import { requests } from '@/common/requests/backend'
import { sameCode } from '@/common/values/codes'
import { rowsOf } from '@/common/requests/reply'
import { companyId, ownCompanyId, ownUserId, recyclingPlatform } from '@/common/session/recyclingAccount'
import type { RecyclerChoice } from '../units/units'
import { canEdit, selfFiled, type ChannelEntries } from './channels'

export async function readSuppliers(supplierInfo: string, sysPlatformStrList: string) {
  const fields = { supplierInfo, sysPlatformStrList, provinceRecordId: companyId() }
  return rowsOf(await requests.recycling<RecyclerChoice[]>('BaseRecordInfoService/queryHswdSupplerList', fields))
}

/** Whom the user can take batteries in from: units of the platform, and the channels that its company has filed. */
export const readChannels = (supplierInfo: string) =>
  readSuppliers(supplierInfo, recyclingPlatform() === 'HSWD' ? 'HSWD' : 'SCZX,JZZYD,HSWD')

interface DealerBatterySupplier extends Omit<ChannelEntries, 'areaAddress'> {
  dgDealerId: string
  dgBatteryUserId: string
  dgType: string
}

export function saveChannel(entries: ChannelEntries): Change {
  const { dgId, dgIsDept, dgName, dgAreaId, dgContactName, dgMobile, dgAddress } = entries
  const typed = { dgIsDept, dgName, dgAreaId, dgContactName, dgMobile, dgAddress }
  const supplier = (): DealerBatterySupplier => ({
    dgId,
    ...typed,
    dgDealerId: ownCompanyId(),
    dgBatteryUserId: ownUserId(),
    dgType: selfFiled,
  })
  const send = () =>
    requests.sale('/couponService/addDealerBatterySupplier', {
      saleDealerBatterySupplier: JSON.stringify(supplier()),
      platform: 'HSWD',
    })
  // A correction only sets values.
  if (dgId) return { send }

  const isThisOne = (row: RecyclerChoice) =>
    Object.entries(typed).every(([name, value]) => sameCode(row[name as keyof typeof typed], value))
  const readOwn = async () => (await readChannels('')).filter(canEdit)
  return { record: addedRow('new channel', readOwn, row => row.dgId, isThisOne), send }
}
