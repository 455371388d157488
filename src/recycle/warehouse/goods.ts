import { isOneOf, sameCode } from '@/common/values/codes'
import type { Figure } from '../orders/records'
import type { StockBattery } from '../stock/calls'
import { palletTitle } from '../stock/selection'

/** One old battery. Each reply carries only some of the fields. */
export interface GoodsRecord extends StockBattery {
  goodsType?: string
  goodsStatus?: number | string
  goodsSysPlatform?: string
  /** The company that holds it. */
  goodsRecordId?: string | number
  /** Empty on no pallet. */
  goodsTpNo?: string
  /** The transfer order that it is loaded on; empty on none. */
  toId?: string | number
  toNo?: string
  /** "1" damaged. */
  goodsIsDamage?: string | number
  /** The consumer who handed it in. */
  goodsSaleRecordName?: string
  goodsSaleRecordMobile?: string
  goodsSaleRecordAddress?: string
}

export interface GoodsTotalRow {
  /** A type name, or a pallet code; empty for the batteries on no pallet. */
  goods_type?: string | null
  totalNum?: Figure
  /** Kilograms. */
  totalWeight?: Figure
  totalJb?: Figure
  totalAh?: Figure
}

/** The `showType` of the totals and of their lists. */
export const byType = '1'
export const byPallet = '4'

/** The backend resolves 25 and 55 to several states each. */
export const statusFilters = [
  { text: '未出库', value: '10' },
  { text: '待出库', value: '25' },
  { text: '已出库', value: '55' },
]

export const isInStock = (goods: GoodsRecord) => sameCode(goods.goodsStatus, 10)

export interface StatusView {
  /** The status filter that the list was opened with. */
  filter?: number | string
  /** factory: a factory's own library. receiver: whoever stores a transfer order. */
  viewer?: 'factory' | 'receiver'
}

export function statusWord(goods: GoodsRecord, { filter, viewer }: StatusView = {}) {
  const { goodsStatus: status, goodsSysPlatform: platform } = goods
  if (viewer === 'receiver') return isInStock(goods) ? '待入库' : ''
  if (isInStock(goods)) return '未出库'
  if (sameCode(filter, 25) || isOneOf(status, 20, 30)) return '待出库'
  if (sameCode(status, 40)) return platform === 'SCZX' ? '待出库' : platform === 'HSGC' ? '运输中' : ''
  if (sameCode(status, 60) && viewer === 'factory') return '已入库'
  return isOneOf(status, 50, 60) ? '已出库' : ''
}

/** What a row of the totals, and the list behind it, is called. */
export const groupTitle = (key: string | null | undefined, showType?: string) =>
  showType === byPallet ? palletTitle(key) : (key ?? '')
