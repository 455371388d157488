/*
 * Shows a campaign that gives batteries with motor oil, once to the shop that orders and once to
 * its provider. Both pages read the recorded sales orders and change nothing. campaignOf splits
 * the offers into oils and the gift and builds the head that both pages share; casesIn and
 * rewardFor then turn orders into oil cases and money. The shop sees the sum over its own orders,
 * the provider one row for each buyer.
 */
import type { OilCampaign, OilProviderFigures } from '@/campaigns/oil/campaign'
import { oilReward } from '@/campaigns/oil/reward'
import { ok, type Area, type World } from '../../practice'
import { answer, total } from '../../sales/answer'
import { dealerOf } from '../../sales/dealers'
import { goodsOf } from '../../sales/goods'
import { boughtIn, isIn, ordersIn, type SalesOrder } from '../../sales/orders'
import { noDealer } from '../../sales/placing'

const campaignId = '7107'

/** What both pages tell of the campaign. */
function campaignOf(world: World) {
  // The campaign and one gift offer must exist, or both pages throw. A campaign without a stock
  // counts as 0.
  const { startTime, endTime, stock = 0, offers } = world.salesCampaigns.get(campaignId)!
  const gift = offers.find(offer => offer.gift)!
  return {
    oils: offers.filter(offer => !offer.gift),
    gift,
    stock,
    head: {
      actStartTime: startTime,
      actEndTime: endTime,
      remainingJyCount: stock - boughtIn(world, campaignId),
      zpGoodsName: goodsOf(gift.sku).name,
    },
  }
}

/** The recycling backend's id of a user, as a dealer of new batteries. */
const dealerOfUser = (world: World, userId: string) => dealerOf(world, world.users.get(userId)?.accounts.sfa?.userId)

/** Oil alone. */
const casesIn = (giftSku: string) => (order: SalesOrder) =>
  total(order.lines, line => (line.sku === giftSku ? 0 : line.count))

/** A red envelope for each order that has been delivered. */
const rewardFor = (orders: SalesOrder[], casesIn: (order: SalesOrder) => number) =>
  total(orders, order => (isIn(order, 'complete') ? oilReward(casesIn(order)).yuan : 0))

const orderPage = answer(({ userId }, world) => {
  const buyer = dealerOfUser(world, userId)
  if (!buyer) return noDealer
  const { oils, gift, head } = campaignOf(world)
  const own = ordersIn(world, campaignId).filter(order => order.buyerId === buyer.id)
  return ok({
    actData: {
      ...head,
      id: campaignId,
      actGoodsId: gift.actGoodsId,
      zpGoodsSku: gift.sku,
      rewardAmountTotal: rewardFor(own, casesIn(gift.sku)),
    },
    actGoodsData: oils.map(({ actGoodsId, sku, price }) => ({
      actGoodsId,
      goods_sku: sku,
      goods_name: goodsOf(sku).name,
      goods_price: price,
    })),
  } satisfies OilCampaign)
})

const providerPage = answer(({ userId }, world) => {
  const provider = dealerOfUser(world, userId)
  if (!provider) return noDealer
  const { oils, gift, stock, head } = campaignOf(world)
  // Narrowed to this provider before grouping, so what a buyer ordered from another provider stays
  // out of its row.
  const orders = ordersIn(world, campaignId).filter(order => order.supplierId === provider.id)
  // The set leaves each buyer once, in the order of first appearance.
  const rows = [...new Set(orders.map(order => order.buyerId))].map(buyerId => {
    const own = orders.filter(order => order.buyerId === buyerId)
    // Each code stands for a battery already sent, so a gift line of 5 with 3 codes counts 3 sent
    // and 2 still to come.
    const gifts = own.flatMap(order => order.lines.filter(line => line.sku === gift.sku))
    return {
      userRecordName: dealerOf(world, buyerId)?.name,
      jyCount: total(own, casesIn(gift.sku)),
      xdcPsCount: total(gifts, line => line.codes.length),
      xdcNoPsCount: total(gifts, line => line.count - line.codes.length),
      actRewardAmount: rewardFor(own, casesIn(gift.sku)),
    }
  })
  return ok({
    actTotalData: {
      ...head,
      initJyTotal: stock,
      actJyToTalCount: total(rows, row => row.jyCount),
      actXdcPsToTalCount: total(rows, row => row.xdcPsCount),
      actXdcNoPsToTalCount: total(rows, row => row.xdcNoPsCount),
      actGoodsData: oils.map(({ sku }) => goodsOf(sku).name).join(),
    },
    actZdsListData: rows,
  } satisfies OilProviderFigures)
})

export default {
  title: '营运车专营活动',
  after: ['sales/records'],
  endpoints: {
    'sfa newAct/queryJyActZdsGoodsList': orderPage,
    'sfa newAct/queryJyActFwsDetail': providerPage,
  },
  links: [
    { text: '买机油送电池：终端商下单', as: 'shop', page: '/activity/engine-orvel/index' },
    { text: '买机油送电池：服务商查看', as: 'provider', page: '/activity/engine-orvel/detail' },
  ],
} satisfies Area
