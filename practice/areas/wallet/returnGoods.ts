/*
 * Handles goods that a dealer gives back for its deliveries, and the rewards booked on them. Every
 * handler starts from deliveriesOf, which narrows the settlements to one dealer and one month, and
 * then filters by return state or search text. Order details come from the job with the same dId,
 * so each settlement needs a job. Only giveBack changes anything: it sets hhStatus to "3".
 */
import { exact, sum } from '@/common/values/numbers'
import { done, refused, type Area, type Call, type Handler, type Link, type World } from '../../practice'
import { monthOfJob, returnState, settlementsOf, type Settlement } from '../../wallet/records'

/**
 * noteOf picks a name by the remainder of dId, so a delivery keeps its name between calls: 710101
 * divided by 4 leaves 1, the second name.
 */
const units = [
  '襄阳汉江蓄电池销售服务有限公司',
  '襄州区双沟镇便民电瓶服务部',
  '襄阳高新区电瓶救援与回收综合服务中心（团山店）',
  '樊城区顺达汽配',
]

/** The deliveries of a month, the newest first. */
const deliveriesOf = (world: World, { dealerId, addTime }: Call) =>
  settlementsOf(world, dealerId).filter(({ dType, dId }) => dType === 1 && monthOfJob(world, dId) === addTime)

function orderOf(world: World, row: Settlement) {
  const { dId } = row
  // State "0" stands for an order that is not finished. It has no return number yet, while hh_id
  // is present in any state: 710101 has hh_id 7710101 and, once finished, hh_no HH710101.
  const hhStatus = returnState(world, row)
  const { orderInfo, orderDeliveryInfo, orderGoodsList } = world.jobs.get(dId)!.detail
  return {
    d_id: dId,
    d_contact_mobile: orderDeliveryInfo.receiverMobile,
    hh_id: `7${dId}`,
    hh_no: hhStatus === '0' ? '' : `HH${dId}`,
    store_channel: orderInfo.storeChannel,
    trade_order_no: orderInfo.orderOutId,
    order_no: orderInfo.orderNo,
    goods_num: sum(...orderGoodsList.map(goods => goods.orderNeedSendSumCount)).toNumber(),
    add_time: orderInfo.orderStartTime,
    hh_status: hhStatus,
  }
}

/**
 * Line breaks between the numbers keep a search from matching the end of one and the start of the
 * next. An empty or missing search text lets every order through.
 */
const hasNumber =
  (words: unknown) =>
  ({ trade_order_no, order_no, hh_no }: ReturnType<typeof orderOf>) =>
    [trade_order_no, order_no, hh_no].join('\n').includes(String(words ?? '').trim())

/**
 * The status text may name several states at once, as a row passes if its state occurs anywhere in
 * it.
 */
const settlements: Handler = ({ call }, world) =>
  done(
    deliveriesOf(world, call!)
      .filter(row => String(call!.status).includes(returnState(world, row)))
      .map(row => orderOf(world, row))
      .filter(hasNumber(call!.tradeOrderNo)),
  )

function noteOf({ jobs }: World, { dId }: Settlement) {
  const goods = jobs.get(dId)!.detail.orderGoodsList
  return {
    d_id: dId,
    d_company_name: units[Number(dId) % units.length],
    goodsList: goods.map(({ goodsName, gsSkuInfo, orderNeedSendSumCount }) => ({
      goods_name: `${goodsName} ${gsSkuInfo}`,
      goods_count: orderNeedSendSumCount,
    })),
  }
}

/**
 * The search runs over the note as JSON, so the company, the goods and the delivery id can all be
 * found with one field.
 */
const notes: Handler = ({ call }, world) =>
  done(
    deliveriesOf(world, call!)
      .filter(row => String(call!.status).includes(returnState(world, row)))
      .map(row => noteOf(world, row))
      .filter(note => JSON.stringify(note).includes(String(call!.searchKey ?? '').trim())),
  )

const giveBack: Handler = ({ call }, world) => {
  // All ids are checked before the first row is written, so a request is carried out whole or not
  // at all.
  const ids = String(call!.dIds).split(',')
  const wanted = deliveriesOf(world, call!).filter(({ dId }) => ids.includes(dId))
  // Comparing the counts catches ids that are unknown or belong to another dealer or month. An id
  // sent twice is refused too, since it gives two ids but one row.
  if (wanted.length !== ids.length) return refused('还货配送单不存在')
  if (wanted.some(row => returnState(world, row) === '0')) return refused('订单未完成，不能还货')
  for (const row of wanted) row.hhStatus = '3'
  return done()
}

const rewards: Handler = ({ call }, world) =>
  done(
    deliveriesOf(world, call!)
      .filter(row => returnState(world, row) !== '0' && Object.keys(row.rewards).length)
      .map(row => {
        // Flattens each entry to kind, amount and note. An entry of 5 with a note under kind 8
        // becomes price8 = 5 and price_sm8 = the note.
        const booked = Object.entries(row.rewards).map(([kind, entry]) => [kind, ...entry!] as const)
        const fields = booked.flatMap(([kind, amount, note]) => [
          [`price${kind}`, amount],
          [`price_sm${kind}`, note],
        ])
        // The amounts are added with exact and plus, and become a plain number only at the end, so
        // that the total does not pick up floating-point remainders.
        const jfHj = booked.reduce((total, [, amount]) => total.plus(exact(amount)), exact(0)).toNumber()
        return { ...orderOf(world, row), ...Object.fromEntries(fields), jfHj }
      })
      .filter(row => (call!.hhId ? row.hh_id === String(call!.hhId) : hasNumber(call!.tradeOrderNo)(row))),
  )

const link = (text: string, path: string): Link => ({ text, as: 'topdealer', page: `/cloud/pages/psH5/${path}` })

export default {
  title: '结算与员工',
  after: ['wallet/settlement'],
  endpoints: {
    'order order.base.service/queryXCXTradeOrderHhd': settlements,
    'order order.base.service/queryXCXTradeOrderHhdPSD': notes,
    'order order.base.service/xcxAffirmHh': giveBack,
    'order order.base.service/queryXCXTradeOrderJFBT': rewards,
  },
  links: world => {
    // Looks for a sample that has a reward of kind 8, so the detail page has something to show.
    // Without one, the link goes out with no query.
    const rewarded = [...world.settlements.values()].find(row => row.dId.startsWith('7101') && row.rewards[8])
    // The leading 7 must match the way orderOf builds hh_id, because rewards compares the two.
    const query = rewarded && `?hhId=7${rewarded.dId}&date=${monthOfJob(world, rewarded.dId)}`
    return [
      link('还货结算', 'returnSettlement'),
      link('还货配送单', 'returnDeliver'),
      link('奖罚明细', 'rewardPunish'),
      link('奖罚明细详情', `rewardDetail${query ?? ''}`),
    ]
  },
} satisfies Area
