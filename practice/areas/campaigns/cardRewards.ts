/*
 * Counts the gifts a dealer has exchanged for warranty cards and lets each of the two gift bags be
 * ordered once. The order page itself belongs to another area, which is asked through `next`.
 */
import type { CardRewardCounts } from '@/campaigns/cardRewards/rewards'
import type { Extension } from '../../area'
import { taskRefused } from '../../points/taskPage'
import { ok, PracticeFile, type Area, type Handler } from '../../practice'

declare module '../../practice' {
  interface World {
    /** What members have exchanged for warranty cards. */
    cardPrizes: Map<string, CardRewardCounts>
  }
}

/**
 * The stored counts come last and replace the empty defaults.
 */
const rewards: Handler = ({ fields: { dealerId } }, { cardPrizes }) =>
  ok({ zbkNum: '46', GIFT_BAG9: '', GIFT_BAG10: '', ...cardPrizes.get(dealerId) } satisfies CardRewardCounts)

/** Each prize can be ordered once. */
const order: Extension = async ({ method, query: { bagType, dealerId1 } }, { cardPrizes }, next) => {
  // Opening the page and ordering other goods are left to the owner.
  if (method === 'GET' || (bagType !== 'GIFT_BAG9' && bagType !== 'GIFT_BAG10')) return next()
  const had = cardPrizes.get(dealerId1)
  if (had?.[bagType]) return taskRefused('该礼品限兑1件')
  const reply = await next<PracticeFile>()
  // Noted after the owner has replied, so an error there uses up nothing. `...had` keeps the other
  // bag's count.
  cardPrizes.set(dealerId1, { ...had, [bagType]: 1 })
  return reply
}

export default {
  title: '认证店质保卡奖励',
  after: ['points'],
  start(world) {
    world.cardPrizes ??= new Map()
  },
  endpoints: { 'battery zbkController/rzd4Jl': rewards },
  extends: { 'order integralshop/dealer/order/order_confirm.jsp': order },
  links: [{ text: '认证店质保卡奖励', as: 'shop', page: '/activity/20231214/index' }],
} satisfies Area
