/*
 * Keeps the gift packs of the provider and the shop, and answers what they hold, which goods a
 * pack contains and the page that claims one. The packs live in `world.giftPacks` by user, while
 * each user's master record carries a count and one open pack derived from them. `countPacks`
 * therefore has to run after every change of a pack's state, as it does after the start and after
 * a claim.
 */
import type { GiftPackRecord } from '@/partner/giftPacks/packs'
import { done, ok, timeText, type Area, type Handler, type Link, type World } from '../../practice'
import { shopGoods } from '../../points/goods'
import { taskDone, taskPage, taskRefused } from '../../points/taskPage'
import { userByAccount } from '../../users'

declare module '../../practice' {
  interface World {
    /** By user. */
    giftPacks: Map<string, GiftPackRecord[]>
  }
}

const day = 86_400_000
const dayText = (days: number) => timeText(Date.now() + days * day)

/**
 * Ids count up from `first`, so five packs from 3101 end at 3105. State -1 gives a pack that ran
 * out 30 days ago; the others were added 20 days ago and last 40 more. `more` is spread last, so
 * it can replace any of these values.
 */
function makePacks(first: number, packs: [type: number, state: number | '', more?: GiftPackRecord][]) {
  return packs.map(([gift_type, is_get, more], at): GiftPackRecord => ({
    id: first + at,
    gift_type,
    is_get,
    add_time: dayText(is_get === -1 ? -90 : -20),
    last_time: dayText(is_get === -1 ? -30 : 40),
    past_time: dayText(is_get === -1 ? -30 : 40.5),
    ...more,
  }))
}

/** The master record counts what can be claimed, and tells of one. */
function countPacks({ giftPacks, users }: World) {
  for (const [userId, packs] of giftPacks) {
    // The comparison must be strict, because '' is also a state and would equal 0 under `==`. Of
    // the provider's sample packs, 3102 and 3105 are open, so the count is 2 and 3102 is the one
    // told of.
    const open = packs.filter(({ is_get }) => is_get === 0)
    // With no open pack, `at(0)` is undefined and spreads to an empty object, which clears the
    // pack told of before. The map is a copy, so later changes to a pack don't reach it.
    Object.assign(users.get(userId)!.record, { giftNum: open.length, giftMap: { ...open.at(0) } })
  }
}

const goodsOf: Handler = ({ call }) => {
  const bag = String(call!.bagType)
  // The digits at the end of the bag type pick the goods: GIFT_BAG4 gives indexes 4 and 13, in
  // amounts of 1 and 2. A type without digits counts as 0.
  const at = Number(bag.match(/\d+$/)?.[0] ?? 0)
  return done({
    goodsList: [shopGoods[at], shopGoods[at + 9]].map(({ goodsId, goodsName, ...goods }, place) => ({
      goodsId,
      goodsClassId: `${bag}-${goodsId}`,
      gsMainPhotoId: goods.goodsMainPhotoId,
      gsGoodsName: goodsName,
      gsName: '标准装',
      goodsIntegralPrice: goods.goodsDiscountPrice,
      goodsCount: place + 1,
    })),
  })
}

const orderPage: Handler = ({ method, query }, world) => {
  // Pack ids are numbers and the query is text, hence the conversion. The packs of all users are
  // searched.
  const pack = [...world.giftPacks.values()].flat().find(({ id }) => String(id) === query.giftId)
  if (method === 'GET') return taskPage('确认礼包', `礼包 ${query.bagType} × ${query.multiple}`, '确认领取')
  // Only state 0 can be claimed, so a second confirmation of the same pack is refused.
  if (pack && pack.is_get !== 0) return taskRefused('该礼包不能领取')
  if (pack) {
    // `pack` is the very object in the map, so this marks it for later readings. The master record
    // is a derived copy and has to be counted again.
    pack.is_get = 1
    countPacks(world)
  }
  return taskDone()
}

const link = (text: string, page: string, as = 'shop'): Link => ({ text, as, page: `/partner/pages/${page}` })

export default {
  title: '会员礼包',
  after: ['points/mall'],
  start(world) {
    // Both sample accounts must already be among the users, or the start fails here.
    const idOf = (account: string) => userByAccount(world, account)!.record.userId
    world.giftPacks ??= new Map([
      [
        idOf('provider'),
        makePacks(3101, [
          [1, 1],
          [2, 0, { star_level_show: 3 }],
          [11, -1],
          [3, ''],
          [12, 0],
        ]),
      ],
      [
        idOf('shop'),
        makePacks(3201, [
          [4, 0],
          [5, 0, { card_num: 3 }],
          [6, 1],
          [8, -1],
        ]),
      ],
    ])
    countPacks(world)
  },
  endpoints: {
    'battery userReportService/queryUserGiftList': ({ fields }, { giftPacks }) =>
      ok(giftPacks.get(fields.userId) ?? []),
    'order integral.dealerorder.service/queryGiftGoodsList': goodsOf,
    'order integralshop/dealer/order/order_confirm.jsp': orderPage,
  },
  links: [
    link('会员礼包（服务商）', 'lbIndex/hylb', 'provider'),
    link('会员礼包（终端商）', 'lbIndex/hylb'),
    link('签约礼包（可领取）', 'lbIndex/qylb?giftType=GIFT_BAG4&type=4'),
    link('司机礼包（3 个）', 'lbIndex/qylb?giftType=GIFT_BAG5&type=5&multiple=3'),
    link('升级礼包（未满足条件）', 'lbIndex/qylb?giftType=GIFT_BAG3&type=3', 'provider'),
    link('礼包订单', 'lbIndex/lborder?bagType=GIFT_BAG4&giftId=3201&multiple='),
    link('礼包商品', 'jsIndex/goodsDetail?goodsId=8201&isGift=1'),
  ],
} satisfies Area
