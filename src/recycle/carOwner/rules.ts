import type { Check } from '@/common/forms/checks'
import { cutTo, exact, smallerOf, type Amount } from '@/common/values/numbers'
import type { CreditLineChoice } from '@/recycle/carOwner/creditLines'
import { isEmpty } from '../amounts'
import type { Figure } from '../orders/records'

export interface GoodsType {
  type_name: string
  /** Batteries to a tonne. */
  transform_count?: Figure
}

/** A purchase from a car owner as it is typed. */
export interface PurchaseEntry {
  type: GoodsType | null
  count: string
  /** Kilograms, worked out from type and count. */
  weight: string
  amount: string
  remark: string
}

const isPresent = (amount: Amount) => !exact(amount).eq(0)

/** The usable credit as the choosers show it: the third amount counts only beside both others. */
export function shownCredit({ ed1, ed2, ed3 }: CreditLineChoice) {
  const least = isPresent(ed2) ? smallerOf(ed1, ed2) : exact(ed1)
  return ([ed1, ed2, ed3].every(isPresent) ? smallerOf(least, ed3) : least).toString()
}

/** The usable credit as the form takes it; empty for a line without any amount. */
export function usableCredit({ ed1, ed2, ed3 }: CreditLineChoice) {
  if (isPresent(ed3)) return smallerOf(smallerOf(ed1, ed2), ed3).toString()
  if (isPresent(ed2)) return smallerOf(ed1, ed2).toString()
  return isPresent(ed1) ? exact(ed1).toString() : ''
}

/** The most that one purchase may cost. A line that names no single-order limit is bounded by its credit alone. */
export const limitOf = (line: CreditLineChoice) =>
  isEmpty(line.dbxe) ? exact(usableCredit(line)) : smallerOf(usableCredit(line), line.dbxe)

export const needsInvoice = (amount: Amount, { dbxe }: CreditLineChoice) =>
  exact(amount).gt(500) && (isEmpty(dbxe) || exact(dbxe).gt(500))

export const hasWeight = (type: GoodsType) => exact(type.transform_count).gt(0)
export const noWeightText = '该类型暂不支持换算重量'

/** Multiplied first: 19 batteries at 19 to a tonne are 1000 kg, not 999.99. */
export const weightOf = (type: GoodsType, count: Amount) =>
  hasWeight(type) ? cutTo(exact(count).times(1000).div(exact(type.transform_count))) : ''

export const isBatteryCount = (text: string) => /^[1-9]\d{0,8}$/.test(text)

export const overLimitText = '旧电金额不可超过单笔限额、可用额度'

export const checksOf = ({ type, count, weight, amount }: PurchaseEntry, line: CreditLineChoice): Check[] => [
  [!type, '请选择旧电类型'],
  [!isBatteryCount(count), '请输入旧电数量'],
  [!weight, noWeightText],
  [!amount, '请输入旧电金额'],
  [exact(amount).lt(0.3), '旧金额不能小于0.3'],
  [exact(amount).gt(limitOf(line)), overLimitText],
]

/** The out-order's id in the `scene` of a claim code: "id=910010", which a host may hand over still encoded. */
export function outIdIn(scene: string) {
  return scene.replace(/%3D/gi, '=').split('=')[1] ?? ''
}
