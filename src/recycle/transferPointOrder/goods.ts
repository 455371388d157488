import { exact, rounded, sum } from '@/common/values/numbers'
import { isEmpty, isPlainNumber } from '../amounts'
import type { Figure, OutOrderLine } from '../orders/records'
import { above80, below80 } from '../orders/reward'
import type { ActualLine, OutOrderGoodsRow } from '../transferReceipt/records'
import { plainSum } from '../transfers/figures'

/** The number that a text begins with: "8900元/吨" reads 8900. Any other text stands as it is. */
function figureText(value: Figure | undefined, decimals: number) {
  const number = isEmpty(value) ? 0 : parseFloat(String(value))
  return isNaN(number) ? String(value) : rounded(number, decimals)
}

export const twoDecimals = (value: Figure | undefined) => figureText(value, 2)
export const fiveDecimals = (value: Figure | undefined) => figureText(value, 5)

const total = (values: (Figure | undefined)[]) => plainSum(values).toString()

/** Tonnes, yuan, and the tonnes that coupons cover. */
export interface Totals {
  totalWeight: string
  totalPrice: string
  couponWeight: string
}

export const expectedTotals = (rows: OutOrderGoodsRow[]): Totals => ({
  totalWeight: total(rows.map(row => row.og_goods_weight)),
  totalPrice: total(rows.map(row => row.og_goods_price)),
  couponWeight: total(rows.map(row => row.occ_weight)),
})

export function actualTotals(lines: ActualLine[]): Totals {
  const weighed = lines.filter(line => isPlainNumber(line.goodsWeight))
  const carBatteries = lines.filter(line => line.goodsModel === above80 || line.goodsModel === below80)
  return {
    totalWeight: total(weighed.map(line => line.goodsWeight)),
    totalPrice: sum(
      ...weighed.map(line => exact(line.goodsWeight).times(exact(fiveDecimals(line.opgCityPrice)))),
    ).toString(),
    couponWeight: total(carBatteries.map(line => line.txjWeight)),
  }
}

/** The ledger: the order's lines by battery type, in the order of the types. */
export const ledgerOf = (typeNames: string[], goodsList: OutOrderLine[]) =>
  typeNames.flatMap(typeName => {
    const lines = goodsList.filter(line => line.og_goods_type === typeName)
    return lines.length ? [{ typeName, lines, ...expectedTotals(lines) }] : []
  })
