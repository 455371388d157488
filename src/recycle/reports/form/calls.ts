import type { Change } from '@/common/records/action'
import { requests, type Fields } from '@/common/requests/backend'
import { daysAgo } from '@/common/values/dates'
import { rowsOf } from '@/common/requests/reply'
import { filerFields } from '../actor'
import {
  singleOrder,
  type FactoryPriceRow,
  type Id,
  type ReportPlatform,
  type ReportSupplierEntry,
  type ReportWeight,
  type SupplierSettlementAccount,
} from '../records'
import { tonnesOfEntries } from '../tonnes'

export interface PlatformIds {
  factoryId: Id
  reportId: Id
}

export interface GoodsKind {
  typeName?: string
  typeIsCar?: Id | null
}

/** What can still be reported on each day of a platform. */
export const readDayTonnes = async ({ factoryId, reportId }: PlatformIds) =>
  rowsOf(
    await requests.doPostRecycle<ReportWeight[]>('/orderAppService/queryReportWeightList', {
      reportFactoryId: factoryId,
      reportPlatformId: reportId,
    }),
  )

const readPrices = async (recordId: Id, which: Fields) =>
  rowsOf(
    await requests.doPostRecycle<FactoryPriceRow[]>('/BaseRecordInfoService/queryRecordPriceList', {
      sysPlatform: 'HSGC',
      recordId,
      gpPrcie: '1',
      ...which,
      page: 1,
      limit: 999,
    }),
  )

export const readTodaysPrices = (factoryId: Id, more: { isShow?: 1 } = {}) =>
  readPrices(factoryId, { gpEffectiveDate: daysAgo(0), gpEffectiveStatus: '1', ...more })

/** A "一单一议" order has prices of its own, from the day it was opened. */
export const readOrderPrices = (factoryId: Id, day: string, bbId: Id) =>
  readPrices(factoryId, { gpEffectiveDate: day, gpEffectiveStatus: '0', bbId })

export const readGoodsKinds = async (fields: { isShow?: 1 } = {}) =>
  rowsOf(await requests.doPostRecycle<GoodsKind[]>('/goodsAppController/queryGoodsTypeList', fields))

export const readSettlementAccounts = async (supplierId: Id, limit: number) =>
  rowsOf(
    await requests.doPostRecycle<SupplierSettlementAccount[]>(
      '/reportOrderService/querySupplierSettlement',
      { supplierId, page: 1, limit },
      'get',
    ),
  )

/**
 * @param type the page's query parameter, which tells who files
 * @param entered is called when the request goes out, since a `before` may still add the kinds
 */
export const fileReportOrder = (
  type: string | undefined,
  platform: ReportPlatform,
  entered: () => ReportSupplierEntry,
): Change => ({
  send() {
    const entry = entered()
    return requests.doPostRecycle('reportOrderService/addReportOrderNew', {
      bbReportId: platform.reportPlatformId ?? '',
      bbFactoryId: platform.factoryId ?? '',
      ...filerFields(type, entry.supplierId),
      bbWeight: tonnesOfEntries([entry]),
      bbType: singleOrder,
      supplierInfoJson: JSON.stringify([entry]),
    })
  },
  maybeDone: '网络异常，报备单可能已提交，请先查看报备单列表',
})
