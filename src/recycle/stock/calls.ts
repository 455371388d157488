import { requests } from '@/common/requests/backend'
import { rowsOf } from '@/common/requests/reply'
import type { Figure } from '../orders/records'

/** One old battery in a unit's stock. */
export interface StockBattery {
  goodsId?: string | number
  /** Its recycling code. */
  goodsHsNo?: string
  goodsModel?: string
  /** Kilograms. */
  goodsWeight?: Figure
  goodsAh?: Figure
  goodsJb?: Figure
  goodsBrandImgId?: string | number
  goodsBrandName?: string
  goodsReceiverTime?: string
}

export interface StockGroupRow {
  /** A type name, ampere-hours, plates or a tray code, by the display type; empty without a tray code. */
  goods_type?: string | number | null
  totalNum?: Figure
}

interface StockQuestion {
  type: number
  orderId: string
  showType: string
  goodsStatus?: number | ''
  /** -1: only batteries that are on no pallet. */
  hasTpNo?: -1
}

export const readStockGroups = async (question: StockQuestion) =>
  rowsOf(await requests.recycling<StockGroupRow[]>('goodsAppController/queryGoodsTotalByRecord', { ...question }))

export const readStockBatteries = async (typeName: string, question: StockQuestion) =>
  rowsOf(
    await requests.recycling<StockBattery[]>('goodsAppController/queryGoodsInfoByRecordAndType', {
      typeName,
      ...question,
    }),
  )
