import { globalData } from '@/app/globalData'
import { requests } from '@/common/requests/backend'
import { rowsOf } from '@/common/requests/reply'
import type { StockBillMonth, StockTotalRow } from './records'

export const readStockTotals = async () =>
  rowsOf(
    await requests.recycling<StockTotalRow[]>('goodsAppController/queryGoodsTotalByRecord', {
      token: String(globalData.recyclingAccount?.token ?? ''),
      type: '1',
    }),
  )

/** An empty field filters nothing. */
type BillQuestion = {
  /** Type names, joined by ",". */
  goodsType: string
  hsName: string
  type: string
} & ({ arrivalDateStart: string; arrivalDateEnd: string } | { purchaseType: string })

export const readBillMonths = async (question: BillQuestion) =>
  rowsOf(await requests.recycling<StockBillMonth[]>('goodsAppController/queryGoodsManagerBillInfoByRecordId', question))
