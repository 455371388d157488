/*
 * Turns an order's codes into the texts that pages show: the label of its state, the badge of its
 * source, the line under the label, the price of a line and the rows of facts. State texts are
 * found through `stateOf`, so an unknown status yields an empty string. Emptiness is the common
 * sign for "nothing to show", and `orderFacts` relies on it to drop rows. Nothing here reads or
 * changes shared state.
 */
import { sameCode } from '@/common/values/codes'
import { serverTime } from '@/common/values/dates'
import { exact } from '@/common/values/numbers'
import {
  isDirect,
  isIn,
  isStatistical,
  stateOf,
  type OrderDetail,
  type OrderKind,
  type OrderRole,
  type OrderState,
  type SfaOrderLine,
  type SfaOrderRecord,
} from './records'

const labels: Record<OrderState, string> = {
  toConfirm: '待确认',
  toAssign: '待派单',
  toTake: '待接单',
  toShip: '待发货',
  toReceive: '待收货',
  complete: '已完成',
  cancelled: '已作废',
  closed: '交易关闭',
}

/**
 * An unknown status passes this test too; `stateLabel` has already ruled it out by then.
 */
const unlessClosed = (order: OrderKind) => !isIn(order, 'closed')

/** The states that each place names. */
const places = {
  detail: () => true,
  // Waiting for a supplier is named only on a direct order, so the 待抢单 label never appears in this
  // place.
  list: order => (isIn(order, 'toTake') ? isDirect(order) : !isIn(order, 'toAssign', 'toReceive')),
  managerList: order => isIn(order, 'toShip', 'complete', 'closed'),
  afterSales: unlessClosed,
  profile: unlessClosed,
} satisfies Record<string, (order: OrderKind) => boolean>
export type LabelPlace = keyof typeof places

export function stateLabel(order: OrderKind, place: LabelPlace = 'detail') {
  const state = stateOf(order)
  if (!state || !places[place](order)) return ''
  // The same state reads differently by source: a direct order waits for its one supplier to
  // accept, any other for one of several to grab it.
  return state === 'toTake' && !isDirect(order) ? '待抢单' : labels[state]
}

const types: Record<string, string> = {
  MOBILE: '电话-送货',
  VISIT_DELI: '拜访-送货',
  VISIT_STAT: '拜访-统计',
  ZD_DELI: 'Velmora-送货',
}
export const typeBadge = ({ orderType = '' }: OrderKind) => types[orderType] ?? ''
/**
 * Empty for an unknown source, rather than the bare word 订单, so that the row of facts is left out.
 */
const sourceText = (order: OrderKind) => typeBadge(order) && `${typeBadge(order)}订单`

/** An order without a remark may carry the word "null" for one. */
const remarkOf = ({ orderRemark }: SfaOrderRecord) => (orderRemark && orderRemark !== 'null' ? orderRemark : '')

/** From shipping to completion. */
export function deliveryDuration({ sendTime, finishTime }: Pick<SfaOrderRecord, 'sendTime' | 'finishTime'>) {
  // Part minutes are dropped. 1565 minutes give 1 day, then 26 % 24 = 2 hours and 1565 % 60 = 5
  // minutes: 1天2小时5分.
  const minutes = Math.floor((serverTime(finishTime) - serverTime(sendTime)) / 60000)
  // Written as a negation because NaN fails every comparison: `minutes < 0` would let an
  // unreadable time through.
  if (!(minutes >= 0)) return ''
  const days = Math.floor(minutes / 1440)
  return `${days ? `${days}天` : ''}${Math.floor(minutes / 60) % 24}小时${minutes % 60}分`
}

/** What a role reads under the state's label. */
export function statusLine({ order, robDealers }: Omit<OrderDetail, 'orderGoods'>, role: OrderRole) {
  // The note is empty without a remark, and then `withNote` adds no comma either. A supplier who
  // awaits receipt reads the note alone.
  const note = remarkOf(order) && `备注：${remarkOf(order)}`
  const withNote = (text: string) => (note ? `${text}，${note}` : text)
  const offered = `等待${robDealers.length}家供货商抢单`
  const done = '订单已完成哦！'
  // Cancelled and closed orders have no entry, so their line is empty for every role.
  const lines: Partial<Record<OrderState, Record<OrderRole, string>>> = {
    toConfirm: { dealer: '等待供货商确认', supplier: '确认日常给客户供货信息', manager: '等待供货商确认' },
    toAssign: { dealer: '等待派单', supplier: '等待派单', manager: '请尽快指定服务商发货' },
    toTake: isDirect(order)
      ? { dealer: '等待服务商接单', supplier: '快确认接单安排发货吧', manager: '请尽快联系服务商接单' }
      : { dealer: offered, supplier: withNote('快去抢单哦'), manager: offered },
    toShip: { dealer: '供货商马上安排发货', supplier: withNote('请尽快安排发货'), manager: '请尽快联系供货商发货' },
    toReceive: { dealer: '配送中，注意收货', supplier: note, manager: '配送完成后，记得拍照上传哦' },
    complete: {
      dealer: done,
      supplier: done,
      manager: isStatistical(order) ? done : `配送已完成，历时${deliveryDuration(order)}`,
    },
  }
  const state = stateOf(order)
  return (state && lines[state]?.[role]) ?? ''
}

const promotion = 2

/** Empty where the line has none. */
export function linePrice(line: SfaOrderLine, { actId }: Pick<SfaOrderRecord, 'actId'>) {
  // Both conditions must hold. With `isShowPrice` 1 but another campaign, the ordinary price below
  // is used.
  if (sameCode(line.isShowPrice, 1) && sameCode(actId, promotion)) return `￥${exact(line.goodsCertificate)}`
  // A price of 0 counts as none; others appear with the digits that the backend sent.
  return exact(line.goodsPrice).gt(0) ? `￥${line.goodsPrice}` : ''
}

/** The rows of "订单信息" that the order has something for. */
export function orderFacts(order: SfaOrderRecord) {
  // `finishTime` serves both completion and cancellation, so the state decides which label carries
  // it. The other label gets `false` and falls out below, as do empty texts.
  const facts: [label: string, value: string | false | undefined][] = [
    ['订单编号：', order.orderNo],
    ['订单来源：', sourceText(order)],
    ['下单时间：', order.submitTime],
    ['接单时间：', order.distributeTime],
    ['开始配送时间：', order.firstReceiveTime],
    [isStatistical(order) ? '完成时间：' : '完成配送时间：', isIn(order, 'complete') && order.finishTime],
    ['作废时间：', isIn(order, 'cancelled') && order.finishTime],
    ['关联旧电订单：', order.outNo],
    ['备注：', remarkOf(order)],
    ['订单活动：', !sameCode(order.actId, 0) && order.actName],
  ]
  return facts.flatMap(([label, value]) => (value ? { label, value } : []))
}
