import { exact, fixed } from '@/common/values/numbers'
import type { PriceRuleRow } from '@/common/values/prices'
import { isEmpty, isTypedAmount } from '../amounts'
import { tonnes } from '../orders/lines'
import type { OutOrderLine, SettlementLine } from '../orders/records'
import { priceFor } from '../prices/prices'

/** A line of the settlement page. Unlike everywhere else its weight is kilograms and its price the unit price. */
export type PricedLine = Pick<
  OutOrderLine,
  'og_goods_type' | 'og_pay_type' | 'og_goods_price' | 'og_goods_weight' | 'og_goods_ah' | 'og_goods_jbs'
>

interface Quantity {
  field: 'og_goods_weight' | 'og_goods_ah' | 'og_goods_jbs'
  name: string
  label: string
  isValid(typed: unknown): boolean
}

const isDigits = (typed: unknown) => /^\d+$/.test(String(typed))

const quantities: Record<string, Quantity> = {
  ZL: { field: 'og_goods_weight', name: '重量', label: '实际重量(千克)', isValid: isTypedAmount },
  AH: { field: 'og_goods_ah', name: '安时数', label: '实际安时(安时)', isValid: isDigits },
  JB: { field: 'og_goods_jbs', name: '极板数', label: '实际极板数(片)', isValid: isDigits },
}

/** What is typed for a line. One that is priced by pieces has no input, and has to be removed. */
export const quantityFor = (line: PricedLine): Quantity | undefined => quantities[line.og_pay_type ?? '']

/** Tonnes, ampere-hours or plates. */
function counted(line: PricedLine) {
  const quantity = quantityFor(line)
  const typed = quantity && line[quantity.field]
  return line.og_pay_type === 'ZL' ? tonnes(typed) : exact(typed)
}

/** The amount on the screen, of the quantity as it is typed. */
export const lineAmount = (line: PricedLine) => fixed(counted(line).times(exact(line.og_goods_price)))

/** A line for one more type; nothing when the type has no price. */
export function newLine(type: string, prices: PriceRuleRow[]): PricedLine | undefined {
  const row = priceFor(type, prices)
  if (!row || isEmpty(row.gpPrice)) return undefined
  return { og_goods_type: type, og_pay_type: row.gpSaleRuleCode, og_goods_price: row.gpPrice }
}

export function lineProblem(line: PricedLine) {
  const quantity = quantityFor(line)
  if (!quantity || isEmpty(line[quantity.field])) return `请输入${quantity?.name ?? '对应计价数量'}`
  return quantity.isValid(line[quantity.field]) ? undefined : `填写的${quantity.name}格式不正确`
}

/** A line that has passed its check. A weight is settled in whole kilograms, and priced after that. */
export function settlementLine(line: PricedLine): SettlementLine {
  const totalGoodsCount = fixed(counted(line), line.og_pay_type === 'ZL' ? 3 : 0)
  const goodsPrice = line.og_goods_price || 0
  return {
    totalGoodsCount,
    goodsPrice,
    payPrice: fixed(exact(goodsPrice).times(totalGoodsCount)),
    goodsType: line.og_goods_type,
    payType: line.og_pay_type,
  }
}
