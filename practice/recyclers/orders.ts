/*
 * Takes orders that authorised recyclers place for old batteries and moves them on. `placeOrder`
 * checks the text fields of a form, takes the factory part off the recycler's credit and stores
 * the order with status 1. `pass` then leads to 2 or 3, `pay` to 3, and `drop` to -1 or -2. These
 * moves change the stored order in place without looking at its present status, so callers must
 * keep to the sequence.
 */
import { exact, fixed, sum } from '@/common/values/numbers'
import type { RecyclerOrder, RecyclerOrderLine, RecyclerPayInfo } from '@/recycle/recyclerOrders/records'
import { isFigure, isPositive, listField, nextId } from '../oldBatteries/fields'
import type { World } from '../practice'
import { timeText } from '../replies'
import { payingFactories } from './parties'
import { findTerminal } from './terminals'

export interface PlacedOrder {
  /** The recycler that placed it. */
  batteryUserId: string
  /**
   * Copied from the authorisation when the order is placed.
   */
  dealerId: string
  order: RecyclerOrder & { brOrderId: string; brStatus: number }
  goodsList: RecyclerOrderLine[]
  payInfo: RecyclerPayInfo
}

declare module '../practice' {
  interface World {
    /** By `brOrderId`, the oldest first. */
    recyclerOrders: Map<string, PlacedOrder>
  }
}

export const voucherPath = 'pay/voucher.svg'

type SentLine = Record<'batteryType' | 'calcType' | 'price' | 'count' | 'actualPrice', string>

const isWhole = (line: Partial<SentLine>) =>
  line.batteryType && [line.price, line.count, line.actualPrice].every(isPositive)

/** Takes the fields of a submission. Gives the new order, which holds its factory part of the credit, or why not. */
export function placeOrder(world: World, fields: Record<string, string>, time = Date.now()): PlacedOrder | string {
  const { batteryUserId, dgId, supplierType, payType, totalPrice, otherPrice, factoryId } = fields
  const authorisation = world.authorisations.get(batteryUserId)
  const account = world.recyclingUsers.get(batteryUserId)?.battery
  if (!authorisation || !account) return '该账号不是授权回收商'
  const terminal = findTerminal(world, batteryUserId, dgId, supplierType)
  if (!terminal) return '回收终端不存在'
  if (!terminal.dgBankNo) return '该终端未维护银行信息'
  // An empty list needs its own check, because `every` is true for it.
  const lines = listField<SentLine>(fields.goodsList)
  if (!lines?.length || !lines.every(isWhole)) return '旧电信息不完整'
  const total = sum(...lines.map(line => line.actualPrice))
  // Compared as numbers and not as text, so "4175.00" matches a sum of 4175.
  if (!isFigure(totalPrice) || !total.eq(totalPrice)) return '订单金额与明细不符'
  if (payType !== '1' && payType !== '2') return '支付方式不正确'
  // The factory part may not exceed the total, and pay type 2 allows none. With a total of 5425, a
  // part of 5000 passes for pay type 1 and 5500 does not.
  if (!isFigure(otherPrice) || total.lt(otherPrice) || (payType === '2' && isPositive(otherPrice)))
    return '代付金额不正确'
  const factory = payingFactories(world).find(({ userId }) => userId === factoryId)
  if (payType === '1' && !factory) return '请选择代付工厂'
  // The credit may be used up to the last: 20000 out of 20000 passes and leaves 0.
  if (isPositive(otherPrice) && exact(otherPrice).gt(authorisation.credit)) return '可用额度不足'

  // The first change to the world. It comes after the last check, so a refused form costs no
  // credit, and it happens before any payment, so open orders count against the credit too.
  authorisation.credit = exact(authorisation.credit).minus(otherPrice).toNumber()
  const brOrderId = nextId(world.recyclerOrders.keys(), 970001)
  const brAddTime = timeText(time)
  // Names, contacts and bank details are copied as they stand now; later edits of the terminal or
  // the account leave the order as it was.
  const placed: PlacedOrder = {
    batteryUserId,
    dealerId: authorisation.dealerId,
    order: {
      brOrderId,
      brOrderNo: `SQ${brAddTime.slice(0, 10).replace(/-/g, '')}${brOrderId}`,
      brStatus: 1,
      brAddTime,
      brLastUpdateTime: brAddTime,
      brPayType: Number(payType),
      brPayPrice: fixed(total),
      brPayOtherPrice: fixed(otherPrice),
      brPayMyselfPrice: fixed(total.minus(otherPrice)),
      brFactoryName: factory?.userName ?? '',
      brReason: '',
      supplierName: terminal.dgName,
      supplierContactName: terminal.dgContactName,
      supplierMobile: terminal.dgMobile,
      recycleDeptName: String(account.recordName),
      recycleName: account.userTrueName,
      recycleMobile: account.userMobile,
    },
    goodsList: lines.map(line => ({
      brgBatteryType: line.batteryType,
      brgCalcType: line.calcType,
      brgPrice: fixed(line.price),
      brgCount: line.count,
      brgActualPrice: fixed(line.actualPrice),
    })),
    payInfo: {
      brpPayTime: '',
      brpPayImg: '',
      brpBankContactName: terminal.dgBankContactName,
      brpBankNo: terminal.dgBankNo,
      brpBankName: terminal.dgBankName,
    },
  }
  // A map keeps the order of insertion, which is what holds the oldest first.
  world.recyclerOrders.set(brOrderId, placed)
  return placed
}

const move = ({ order }: PlacedOrder, brStatus: number, time: number) =>
  void Object.assign(order, { brStatus, brLastUpdateTime: timeText(time) })

/** Without a factory part there is no payment to wait for. */
export const pass = (placed: PlacedOrder, time = Date.now()) =>
  move(placed, isPositive(placed.order.brPayOtherPrice) ? 2 : 3, time)

/** Cancelled (-1) or refused (-2): the credit comes back. */
export function drop(world: World, placed: PlacedOrder, brStatus: -1 | -2, reason: string, time = Date.now()) {
  // Call this once for an order: each call gives the factory part back again.
  move(placed, brStatus, time)
  placed.order.brReason = reason
  const authorisation = world.authorisations.get(placed.batteryUserId)!
  // The price is text and the credit a number, so a plain `+` would join them as strings.
  authorisation.credit = sum(authorisation.credit, placed.order.brPayOtherPrice).toNumber()
}

/** What the factory's accounts office does outside the app. */
export function pay(placed: PlacedOrder, time = Date.now()) {
  move(placed, 3, time)
  Object.assign(placed.payInfo, { brpPayTime: timeText(time), brpPayImg: voucherPath })
}
