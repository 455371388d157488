import type { Change } from '@/common/records/action'
import { requests } from '@/common/requests/backend'
import { sameCode } from '@/common/values/codes'
import { dataOf, listIn, type Maybe } from '@/common/requests/reply'
import { readReportOrder } from '../calls'
import {
  driversOf,
  sentDriver,
  sentEntry,
  type Figure,
  type ReportDriverLine,
  type ReportOrderHead,
  type ReportSupplierEntry,
  type TransferGoodsLine,
} from '../records'

/** Equal for lists of the same vehicles. */
export const vehiclesText = (vehicles: ReportDriverLine[]) => JSON.stringify(vehicles.map(sentDriver))

/** Replaces the vehicles of an entry. All else goes back as it came, but for the taxpayer number. */
export function changeVehicles(
  head: ReportOrderHead,
  entry: ReportSupplierEntry,
  vehicles: ReportDriverLine[],
): Change {
  const asked = vehiclesText(vehicles)
  const supplierInfoJson = JSON.stringify([{ ...sentEntry(entry), bbSupplierDriverInfoJson: vehicles.map(sentDriver) }])
  return {
    key: ['editReportOrder', head.bbId, entry.id, asked],
    heldBefore: vehiclesText(driversOf(entry)) === asked,
    send: () =>
      requests.doPostRecycle('reportOrderService/editReportOrder', {
        bbId: head.bbId,
        bbRecordId: head.bbRecordId,
        bbApplyId: head.bbApplyId,
        bbReportId: head.bbReportId,
        bbApplyPlatform: head.bbApplyPlatform,
        bbRecordPlatform: head.bbRecordPlatform,
        bbApplyName: head.bbApplyName,
        bbFactoryId: head.bbFactoryId,
        bbWeight: head.bbWeight,
        bbManagerId: head.bbManagerId,
        bbManagerName: head.bbManagerName,
        bbType: head.bbType,
        supplierInfoJson,
      }),
    async isDone() {
      const stored = (await readReportOrder(head.bbId ?? ''))?.orderSuppliersList.find(({ id }) =>
        sameCode(id, entry.id),
      )
      return Boolean(stored) && vehiclesText(driversOf(stored)) === asked
    },
  }
}

export interface SettledGoodsLine extends TransferGoodsLine {
  noTaxPrice?: Figure
  goodsPrice?: Figure
  hybridFine?: Figure
  btPrice?: Figure
}

interface TransferReply {
  reportTransferOrder?: Maybe<
    Partial<Record<'orderNo' | 'carName' | 'carPhone' | 'carCard' | 'carNumber' | 'addTime', string>>
  >
  reportOrder?: Maybe<{ supplier_name?: string; managerName?: string }>
  reportOrderGoods?: Maybe<SettledGoodsLine[]>
}

export async function readTransferOrder(id: string) {
  const data = dataOf(
    await requests.doPostRecycle<TransferReply>('/reportTransferOrder/queryReportTransferOrderDetail', { id }, 'get'),
  )
  return (
    data && {
      reportTransferOrder: data.reportTransferOrder || {},
      reportOrder: data.reportOrder || {},
      reportOrderGoods: listIn(data.reportOrderGoods),
    }
  )
}
