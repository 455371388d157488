/*
 * Runs a campaign in which shops order marine batteries and exchange delivered ones for prizes.
 * Every page rests on figuresOf, which adds a shop's stored earlier counts to its recorded orders
 * and takes off what its prizes cost. The exchange writes the chosen prizes into marineShops, so
 * the next reading shows them as used. Callers log in by one id while orders and counts go by the
 * sales user id, so the shop calls translate it first.
 */
import type { MarineGoodsRow, MarineProviderFigures, MarineShopFigures, MarineShopRow } from '@/campaigns/marine/calls'
import { costOf, type PrizeCounts } from '@/campaigns/marine/prizes'
import { ok, timeText, type Area, type World } from '../../practice'
import { answer, total } from '../../sales/answer'
import { dealerOf, dealers } from '../../sales/dealers'
import { goodsOf } from '../../sales/goods'
import { ordersIn, orderedCount, sentCount } from '../../sales/orders'
import { noDealer } from '../../sales/placing'

declare module '../../practice' {
  interface World {
    /** By sales user id: what shops ordered and got before the recorded orders, and the prizes that they took. */
    marineShops: Map<string, PrizeCounts & { ordered: number; delivered: number }>
  }
}

const campaignId = '7003'
/** The most that one shop can buy. */
const quota = 60

const sampleShops = () =>
  new Map([
    [dealers.shop, { ordered: 30, delivered: 28, goods1: 0, goods2: 0 }],
    [dealers.severalShop, { ordered: 60, delivered: 60, goods1: 5, goods2: 1 }],
    [dealers.longNamedShop, { ordered: 44, delivered: 36, goods1: 2, goods2: 1 }],
    [dealers.chainShop, { ordered: 20, delivered: 20, goods1: 0, goods2: 1 }],
    [dealers.smallShop, { ordered: 8, delivered: 0, goods1: 0, goods2: 0 }],
    [dealers.remindedShop, { ordered: 16, delivered: 16, goods1: 2, goods2: 0 }],
  ])

/**
 * Unused deliveries are what is left after prizes: 28 delivered earlier and 6 sent since make 34,
 * and prizes costing 20 leave 14. A shop without a stored entry starts from zeros, so its recorded
 * orders still count.
 */
function figuresOf(world: World, id: string) {
  const { ordered = 0, delivered = 0, goods1 = 0, goods2 = 0 } = world.marineShops.get(id) ?? {}
  const orders = ordersIn(world, campaignId).filter(order => order.buyerId === id)
  const psNum = delivered + total(orders, sentCount)
  const djNum = costOf({ goods1, goods2 })
  return { cgNum: ordered + total(orders, orderedCount), psNum, djNum, wdjNum: psNum - djNum, goods1, goods2 }
}

/** The sales user id of whoever has logged in by this id. */
const salesIdOf = (world: World, userId: string) => world.users.get(userId)?.accounts.sfa?.userId

/**
 * The ordered number is the shop's total over the campaign, so it is the same on each row and not
 * a count for that one battery.
 */
const goods = answer(({ userId }, world) => {
  const id = salesIdOf(world, userId)
  const campaign = world.salesCampaigns.get(campaignId)
  if (!id) return noDealer
  return ok(
    campaign?.offers.map(({ actGoodsId, sku }): MarineGoodsRow => ({
      id: actGoodsId,
      goods_sku: sku,
      goods_name: goodsOf(sku).name,
      start_time: campaign.startTime,
      end_time: campaign.endTime,
      allNum: quota,
      xdNum: figuresOf(world, id).cgNum,
    })),
  )
})

const shopFigures = answer(({ userId }, world) => {
  const id = salesIdOf(world, userId)
  if (!id) return noDealer
  const { cgNum, psNum, djNum, wdjNum } = figuresOf(world, id)
  return ok({ cgNum, psNum, djNum, wdjNum } satisfies MarineShopFigures)
})

/**
 * A shop can exchange once: any earlier prize cost ends the call. The checks run before the one
 * write, so a refusal changes nothing.
 */
const exchange = answer(({ userId, num, ...fields }, world) => {
  const id = salesIdOf(world, userId)
  if (!id) return noDealer
  const counts = { goods1: Number(fields.goods1), goods2: Number(fields.goods2) }
  const { djNum, wdjNum } = figuresOf(world, id)
  if (djNum) return '您已兑换过奖品'
  // Written as "not above 0" so that NaN from a missing count is refused too. The cost worked out
  // here must also equal the number that the page sent.
  if (!(costOf(counts) > 0) || costOf(counts) !== Number(num)) return '兑换商品不正确'
  if (costOf(counts) > wdjNum) return '未兑奖数量不足'
  // The order of the spreads matters. Zeros serve a shop without an entry, its stored counts
  // replace them, and the new prize counts come last so that they replace the old ones.
  world.marineShops.set(id, { ordered: 0, delivered: 0, ...world.marineShops.get(id), ...counts })
})

const providerFigures = answer(({ supperId }, world) => {
  const provider = dealerOf(world, supperId)
  if (!provider) return noDealer
  // Shops are taken from the keys of marineShops, and an id without a dealer is dropped. The
  // provider's totals are then summed from the same rows that the page lists.
  const shops = [...world.marineShops.keys()].flatMap(id => dealerOf(world, id) ?? [])
  const rows = shops
    .filter(shop => shop.supplierId === provider.id)
    .map(shop => ({ dealerName: shop.name, ...figuresOf(world, shop.id) }))
  return ok({
    cgNum: total(rows, row => row.cgNum),
    psNum: total(rows, row => row.psNum),
    djNum: total(rows, row => row.djNum),
    startTime: world.salesCampaigns.get(campaignId)?.startTime,
    endTime: timeText(Date.now() + 30 * 86_400_000),
    list: rows satisfies MarineShopRow[],
  } satisfies MarineProviderFigures)
})

const page = '/activity/marineBattery'

export default {
  title: '船用电池活动',
  after: ['sales'],
  start(world) {
    // Counts that exist already are kept, and with them the prizes that shops took.
    world.marineShops ??= sampleShops()
  },
  endpoints: {
    'sfa newAct/queryCYGoodsList': goods,
    'sfa newAct/queryCYzdsData': shopFigures,
    'sfa newAct/cyZDSdh': exchange,
    'sfa newAct/queryCYfwsData': providerFigures,
  },
  links: [
    { text: '船用电池订货', as: 'shop', page: `${page}/index` },
    { text: '船用电池兑奖', as: 'shop', page: `${page}/conversion` },
    { text: '船用电池兑奖（已兑换）', as: 'remindedShop', page: `${page}/conversion` },
    { text: '船用电池活动统计', as: 'provider', page: `${page}/statistics` },
  ],
} satisfies Area
