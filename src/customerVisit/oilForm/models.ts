import type { Check } from '@/common/forms/checks'
import { sum } from '@/common/values/numbers'
import { listIn, type Maybe } from '@/common/requests/reply'
import { textOf } from '../visits/texts'

/** One model in a dealer's warehouse, in boxes. */
export interface ModelRow {
  goodsModel: string
  goodsInventory: string
  /** Sold within the last month. */
  monthSaleCount: string
}

export const noModel = (): ModelRow => ({ goodsModel: '', goodsInventory: '', monthSaleCount: '' })

export const modelRowsOf = (stored: unknown): ModelRow[] =>
  listIn(stored as Maybe<ModelRow[]>).map(({ goodsModel, goodsInventory, monthSaleCount }) => ({
    goodsModel: textOf(goodsModel),
    goodsInventory: textOf(goodsInventory),
    monthSaleCount: textOf(monthSaleCount),
  }))

/** @param at the position of the row that is edited; a new one has none */
export const rowChecks = (row: ModelRow, rows: ModelRow[], at?: number): Check[] => [
  [!row.goodsModel, '型号不能为空'],
  [!row.goodsInventory, '库存不能为空'],
  [!row.monthSaleCount, '销量不能为空'],
  [rows.some(({ goodsModel }, other) => other !== at && goodsModel === row.goodsModel), '不能选择重复型号'],
]

/** An empty warehouse has a total of 0, one that was not looked at has none. */
export const totalStock = (rows: ModelRow[]) =>
  rows.length ? sum(...rows.map(({ goodsInventory }) => goodsInventory)).toFixed() : ''
