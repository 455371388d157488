import { cutTyped, exact, smallerOf } from '@/common/values/numbers'
import { isDecimal } from '../amounts'
import { completed } from './lines'

/** "1": a factory pays out of the recycler's credit, and the recycler the rest. "2": the recycler pays all. */
export type RecyclerPayWay = '1' | '2'

/** How an order is to be paid. Amounts are yuan. */
export interface RecyclerPayChoice {
  radioChkValue: RecyclerPayWay
  /** It stays with way "2". */
  factoryId: string | number
  factoryName: string
  /** The available credit when the choice was made, where it had come by then. */
  limitMoney?: number
  orderMoney: number
  /** The factory's part. */
  otherPrice: number
  selfPayMoney: number
}

export const ownPart = (orderMoney: number, otherPrice: number) => exact(orderMoney).minus(otherPrice).toNumber()

/** The factory's part: what was typed where that can stand, otherwise all that the credit covers. */
export function factoryPart(orderMoney: number, limitMoney: number, typed = '') {
  const credit = Math.max(limitMoney, 0)
  const most = smallerOf(orderMoney, credit).toNumber()
  const text = cutTyped(completed(typed), 2)
  if (!isDecimal(text)) return { otherPrice: most }
  if (exact(text).gt(credit)) return { otherPrice: most, problem: '代付金额不能大于可用额度' }
  if (exact(text).gt(orderMoney)) return { otherPrice: most, problem: '代付金额不能大于订单总金额' }
  return { otherPrice: Number(text) }
}

/** A choice by the credit of now. Where that has run out, the recycler pays all. */
export const withCredit = (choice: RecyclerPayChoice, limitMoney: number): RecyclerPayChoice =>
  limitMoney > 0
    ? { ...choice, limitMoney }
    : { ...choice, limitMoney, radioChkValue: '2', otherPrice: 0, selfPayMoney: choice.orderMoney }
