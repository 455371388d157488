import { requests } from '@/common/requests/backend'
import { daysAgo } from '@/common/values/dates'
import { dataOf, listIn, rowsOf, type Maybe } from '@/common/requests/reply'
import type { Id, ReportOrderDetail, ReportPlatform } from './records'

/** The platforms that the user may report to today. */
export const readUsablePlatforms = async (reportDate = daysAgo(0)) =>
  rowsOf(
    await requests.doPostFQ<ReportPlatform[]>('BaseRecordInfoService/queryCanuseReportPlatformByWd', { reportDate }),
  )

/** The platforms that a factory runs, with today's tonnes. */
export const readFactoryPlatforms = async (factoryId: Id) =>
  rowsOf(
    await requests.doPostFQ<ReportPlatform[]>('/reportOrderService/queryReportPlatformListByHSGC', {
      factoryId,
      reportDate: daysAgo(0),
    }),
  )

type DetailReply = { [Part in keyof ReportOrderDetail]?: Maybe<ReportOrderDetail[Part]> }

/** An order with all its entries, or with the one that is named; nothing when the backend has none. */
export async function readReportOrder(
  bbId: Id,
  entry?: { supplierId?: Id; supplierTblId?: Id },
): Promise<ReportOrderDetail | undefined> {
  const data = dataOf(
    await requests.doPostRecycle<DetailReply>('/reportOrderService/queryReportOrderDetailNew', { bbId, ...entry }),
  )
  const orderSuppliersList = listIn(data?.orderSuppliersList)
  // One entry can be shown without the head; a whole order, which is sent back with it, can't.
  if (!data || !(data.reportOrder || (entry && orderSuppliersList.length))) return undefined
  return {
    reportOrder: data.reportOrder || {},
    orderSuppliersList,
    reportTransferOrderList: listIn(data.reportTransferOrderList),
  }
}
