/*
 * Reports how many trade-in goods are left to a shop and what its provider's shops have bought,
 * received and earned in vouchers. Purchases are not stored here: purchasesIn joins the fixed
 * former ones with the orders recorded for the campaign, and both reports add up that list. Only
 * campaigns with actId 5 are considered. A separate check compares the cities of two users for
 * shared links.
 */
import type { TradeInGoodsList, TradeInProviderFigures } from '@/campaigns/tradeIn/calls'
import { no, ok, type Area, type Handler, type World } from '../../practice'
import { answer, total } from '../../sales/answer'
import type { SalesCampaign } from '../../sales/campaigns'
import { dealerOf, dealers } from '../../sales/dealers'
import { goodsOf, skus } from '../../sales/goods'
import { ordersIn } from '../../sales/orders'
import { noDealer } from '../../sales/placing'

/**
 * One buyer's purchase of one product, in the form shared by former purchases and order lines.
 * sent is the part of count already delivered, and vouchers are paid on it.
 */
interface Purchase {
  buyerId: string
  sku: string
  count: number
  sent: number
}

const { chainShop, longNamedShop, smallShop } = dealers

/** What shops bought before the recorded orders. */
const formerPurchases: Record<string, [buyerId: string, sku: string, count: number, sent: number][]> = {
  '7102': [
    [chainShop, skus.agm60, 12, 12],
    [longNamedShop, skus.agm60, 4, 0],
    [longNamedShop, skus.plain60, 8, 8],
  ],
  '7108': [
    [chainShop, skus.zv60, 10, 6],
    [smallShop, skus.zv60, 6, 6],
    [longNamedShop, skus.truck, 2, 2],
  ],
}

/**
 * For recorded orders the number of codes on a line tells how much was sent: 10 ordered with 6
 * codes means 4 are still due. A campaign without former purchases starts from an empty list.
 */
const purchasesIn = (world: World, { id }: SalesCampaign): Purchase[] => [
  ...(formerPurchases[id] ?? []).map(([buyerId, sku, count, sent]) => ({ buyerId, sku, count, sent })),
  ...ordersIn(world, id).flatMap(({ buyerId, lines }) =>
    lines.map(({ sku, count, codes }) => ({ buyerId, sku, count, sent: codes.length })),
  ),
]
const bought = (purchases: Purchase[]) => total(purchases, ({ count }) => count)

/** Without an id, the first one. */
const campaignOf = ({ salesCampaigns }: World, id?: string) =>
  [...salesCampaigns.values()].find(campaign => campaign.actId === 5 && (!id || campaign.id === id))

const goods = answer(({ id, dealerId }, world) => {
  const buyer = dealerOf(world, dealerId)
  const campaign = campaignOf(world, id)
  if (!buyer) return noDealer
  // A known dealer without a matching campaign gets an empty success, not an error.
  if (!campaign) return ok('')
  const purchases = purchasesIn(world, campaign)
  // Two different remainders: countLeft takes off what all buyers bought of a product,
  // countLeftTotal what this buyer bought of all products. In 7102 the former purchases of agm60
  // are 12 + 4, so a limit of 20 would show 4 left.
  return ok({
    list: campaign.offers.map(({ actGoodsId, sku, voucher, limit = 0 }) => ({
      id: actGoodsId,
      goodsName: goodsOf(sku).name,
      goods_name: goodsOf(sku).name,
      amount: voucher,
      countLeft: limit - bought(purchases.filter(purchase => purchase.sku === sku)),
    })),
    countLeftTotal: campaign.quota! - bought(purchases.filter(({ buyerId }) => buyerId === buyer.id)),
    endTime: campaign.endTime.slice(0, 10),
  } satisfies TradeInGoodsList)
})

const providerFigures = answer(({ id }, world) => {
  const campaign = campaignOf(world, id)
  if (!campaign) return '活动不存在'
  const purchases = purchasesIn(world, campaign)
  // A product bought but not offered is worth 0, so it counts as bought and sent without adding to
  // the prize.
  const voucherOf = (sku: string) => campaign.offers.find(offer => offer.sku === sku)?.voucher ?? 0
  // The prize follows what was sent, not what was bought. The former zv60 purchases in 7108 are 16
  // bought and 12 sent, so a voucher of 10 gives 120.
  const figuresOf = (some: Purchase[]) => ({
    countBuy: bought(some),
    countSend: total(some, ({ sent }) => sent),
    prize: total(some, ({ sku, sent }) => sent * voucherOf(sku)),
  })
  // The grand total calls its prize totalPrize, while the rows per shop and product keep prize.
  const { prize: totalPrize, ...all } = figuresOf(purchases)
  // Shops appear in the order of their first purchase, former ones leading. Products follow the
  // offers, so one nobody bought still shows with zeros.
  return ok({
    ...all,
    totalPrize,
    countTotal: total(campaign.offers, ({ limit = 0 }) => limit),
    zdList: [...new Set(purchases.map(({ buyerId }) => buyerId))].map(buyer => ({
      userName: dealerOf(world, buyer)?.name,
      ...figuresOf(purchases.filter(({ buyerId }) => buyerId === buyer)),
    })),
    pxList: campaign.offers.map(({ sku, limit }) => ({
      product: goodsOf(sku).name,
      countTotal: limit,
      ...figuresOf(purchases.filter(purchase => purchase.sku === sku)),
    })),
  } satisfies TradeInProviderFigures)
})

/** A shared link serves the city of whoever shared it. */
const cityCheck: Handler = ({ fields: { userId, userId1 } }, { users }) => {
  const cityOf = (id: string) => users.get(id)?.record.cityId
  // The first test matters: two unknown users, or two without a city, would otherwise be equal as
  // undefined and pass.
  return cityOf(userId) && cityOf(userId) === cityOf(userId1)
    ? ok()
    : no('抱歉，您所在的城市不能参加该服务商分享的活动')
}

const page = '/activity/oldForNew'
const shared = `${page}/zds?act=5&yjhxType=ZV&id=7108&yjhxUserId=100101`

export default {
  title: '以旧换新券奖励',
  after: ['sales'],
  endpoints: {
    'sfa actOtnApp/zdsList': goods,
    'sfa actOtnApp/fwsList': providerFigures,
    'battery appOrderService/kCityCheck': cityCheck,
  },
  links: [
    { text: 'Karsto以旧换新券奖励', as: 'shop', page: `${page}/zds?id=7102` },
    { text: 'ZV以旧换新券奖励（分享链接）', as: 'shop', page: shared },
    { text: 'ZV以旧换新券奖励（分享链接，其他城市）', as: 'severalShop', page: shared },
    { text: 'ZV以旧换新券奖励统计', as: 'provider', page: `${page}/fws?yjhxType=ZV&id=7108` },
  ],
} satisfies Area
