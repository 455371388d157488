/*
 * Answers the order pages' questions about sales campaigns: coupon goods and their filters,
 * running promotions, and how much has been bought. Campaigns are sorted into kinds by actId, and
 * campaignsOf or offersOf picks the kind; goods texts come from goodsOf and quantities from the
 * orders placed in a campaign. Buyers arrive under two sorts of id: the coupon list and coupon
 * campaigns go through buyerOf, while the cart and the promotions look the dealer up directly.
 */
import { tradeInStyles } from '@/common/trade/tradeIn'
import { cutPage, ok, timeText, type Area, type World } from '../../practice'
import { figuresOf } from '../../sales/afterSales'
import { answer, fits, isFound, total } from '../../sales/answer'
import { offersOf, type SalesCampaign } from '../../sales/campaigns'
import { cartLines } from '../../sales/carts'
import { dealerOf, dealers } from '../../sales/dealers'
import { goodsFields, goodsOf } from '../../sales/goods'
import { boughtIn, orderedCount, ordersIn, sentCount } from '../../sales/orders'
import { noDealer } from '../../sales/placing'
import { runningActivity } from '../../youdian/coupons'

/**
 * These are actId values as numbers. campaignsOf compares strictly, so an actId from a request has
 * to go through Number first, as in campaignInfo.
 */
const [promotion, tradeInCoupons, couponPurchase] = [2, 5, 6]
const noCampaign = '活动不存在'

/**
 * A Map yields its values in the order they were added, so callers that take the first match get
 * the earliest stored campaign.
 */
const campaignsOf = (world: World, actId: number) =>
  [...world.salesCampaigns.values()].filter(campaign => campaign.actId === actId)
/**
 * Both ends count as running. The comparison is by text, so campaign times must have the format
 * that timeText returns.
 */
const isRunning = ({ startTime, endTime }: SalesCampaign) => startTime <= timeText() && timeText() <= endTime
const period = ({ startTime, endTime }: SalesCampaign) => ({ start_time: startTime, end_time: endTime })

/** The recycling backend knows a buyer by its log-in's user id. */
const buyerOf = (world: World, userId: string) => dealerOf(world, world.users.get(userId)?.accounts.sfa?.userId)

/**
 * A price of 0 becomes null through ||, while a coupon reward of 0 stays 0 through ?? and only a
 * missing one turns null.
 */
const couponGoods = (world: World) =>
  offersOf(world, couponPurchase).map(({ actGoodsId, sku, price, couponReward }) => ({
    id: Number(actGoodsId),
    ...goodsFields(goodsOf(sku)),
    price: price || null,
    ydqPrice: couponReward ?? null,
  }))

const couponOptions = answer(({ type }, world) => {
  // The type counts from 1, so '1' picks goodsBrand and '3' goodsModel. '0', '4' or a text that is
  // no number finds no field and is refused.
  const field = (['goodsBrand', 'goodsSeries', 'goodsModel'] as const)[Number(type) - 1]
  return field ? ok([...new Set(couponGoods(world).map(row => row[field]))]) : '类型不正确'
})

const couponList = answer((fields, world) => {
  if (!buyerOf(world, fields.userId)) return noDealer
  // The search key and the three choices must all agree, so each filter narrows the result of the
  // others.
  const rows = couponGoods(world).filter(
    ({ goodsSku, goodsBrand, goodsSeries, goodsModel }) =>
      isFound(fields.key, [goodsSku, goodsBrand, goodsSeries, goodsModel]) &&
      fits(fields.goodsBrand, goodsBrand) &&
      fits(fields.goodsSeries, goodsSeries) &&
      fits(fields.goodsModel, goodsModel),
  )
  return ok(cutPage(rows, fields), { total: rows.length })
})

const couponCampaigns = answer(({ userId }, world) => {
  const buyer = buyerOf(world, userId)
  if (!buyer) return noDealer
  // When no trade-in campaign is running, tradeIn is undefined and so is yjhx, while yd is still
  // answered.
  const tradeIn = campaignsOf(world, tradeInCoupons).find(isRunning)
  return ok({
    yd: runningActivity(world, buyer.supplierId),
    yjhx: tradeIn && { id: tradeIn.id, type: tradeIn.brand },
  })
})

/** Its lines carry the campaign's price as the retail price. */
const couponCart = answer(({ userId }, world) => {
  const buyer = dealerOf(world, userId)
  if (!buyer) return noDealer
  return ok(cartLines(world, buyer, couponPurchase).map(line => ({ ...line, lsjPrice: line.zdsPrice })))
})

/**
 * The promotion list and the promotion detail both use this shape. The campaign's quota fills both
 * maximum fields, and its stock is the overall number.
 */
const rules = (campaign: SalesCampaign) => ({
  ...period(campaign),
  goods_brand: campaign.brand,
  zds_max_num: campaign.quota,
  zds_max_num1: campaign.quota,
  all_num: campaign.stock,
})

const promotionDetail = answer(({ actId, supperId }, world) => {
  const campaign = world.salesCampaigns.get(actId)
  const supplier = dealerOf(world, supperId)
  // One test covers both lookups; with both missing, the campaign's message is the one given.
  if (!campaign || !supplier) return campaign ? noDealer : noCampaign
  const orders = ordersIn(world, actId).filter(order => order.supplierId === supplier.id)
  // One row per buyer who ordered from this supplier in the campaign. sh_count adds up lines
  // within orders: a buyer with two orders whose lines have 1 and 2 items passed after sale shows
  // 3.
  const zdsList = [...new Set(orders.map(order => order.buyerId))].map(buyerId => {
    const own = orders.filter(order => order.buyerId === buyerId)
    return {
      dealer_name: dealerOf(world, buyerId)?.name,
      goods_count: total(own, orderedCount),
      sh_count: total(own, order => total(order.lines, line => figuresOf(world, line).passed.count)),
      ps_num: total(own, sentCount),
    }
  })
  const actGoodsList = campaign.offers.map(({ sku }) => ({
    ...rules(campaign),
    goods_model: goodsOf(sku).model,
    goods_series: goodsOf(sku).series,
  }))
  return ok({ actGoodsList, zdsList })
})

/** Without an id, the first promotion that runs. */
const promotionGoods = answer(({ id, dealerId }, world) => {
  const buyer = dealerOf(world, dealerId)
  if (!buyer) return noDealer
  // An id opens a promotion whether or not it is running, but a campaign of another kind isn't
  // found by it. Without an id the period decides.
  const campaign = campaignsOf(world, promotion).find(each => (id ? each.id === id : isRunning(each)))
  // No matching promotion is an ordinary case and gives an empty list, unlike an unknown dealer,
  // which is refused.
  if (!campaign) return ok([])
  // use_inventory counts this buyer's purchases and use_inventory_all those of all buyers. Both
  // are counted per campaign, so the rows of one reply carry the same two figures. An offer
  // without a certificate gets an empty text and is_show_price 0.
  return ok(
    campaign.offers.map(({ actGoodsId, sku, price, certificate }) => ({
      ...period(campaign),
      actGoodsId,
      goods_sku: sku,
      goods_name: goodsOf(sku).name,
      goods_price: price,
      goods_certificate: certificate ?? '',
      is_show_price: certificate ? 1 : 0,
      max_num: campaign.quota,
      use_inventory: boughtIn(world, campaign.id, buyer.id),
      use_inventory_all: boughtIn(world, campaign.id),
    })),
  )
})

const campaignInfo = answer(({ actId }, world) => {
  // Takes the first stored campaign of the kind without looking at its period, so the reply can
  // concern one that has ended or not begun.
  const [campaign] = campaignsOf(world, Number(actId))
  if (!campaign) return noCampaign
  const { id, stock, endTime } = campaign
  // Sends both numbers and not the remainder: with a stock of 100 and 30 bought, the page gets 30
  // and 100.
  return ok({ actGoodsNum: { saledCount: boughtIn(world, id), actCount: stock, endTime } })
})

/**
 * The request plays no part here: the first user with the role YWJL is taken, and if there is none
 * the mobile number is undefined.
 */
const managerOfStreet = answer((_, { users }) => {
  const manager = [...users.values()].find(({ role }) => role === 'YWJL')
  return ok({ managerMobile: manager?.record.userContactPhone })
})

const at = '/sfa/pages/placeOrder'
/**
 * The style is looked up by brand plus a fixed ending, so 'ZV' reads the key 'ZV以旧换新'; a brand
 * without such a key hands over undefined.
 */
const themed = (brand: string) => ({ activityInfo: tradeInStyles[`${brand}以旧换新`] })

export default {
  title: '新电池订单',
  after: ['sales/records'],
  endpoints: {
    'battery ydSecBillsAppController/getGoodsListOption': couponOptions,
    'battery ydSecBillsAppController/getGoodsList': couponList,
    'battery ydUserService/queryYdJxsAct': couponCampaigns,
    'sfa actOrder/queryYdSecActCartList': couponCart,
    'battery appUserService/queryFWSact': answer((_, world) =>
      ok(campaignsOf(world, promotion).map(campaign => ({ id: campaign.id, ...rules(campaign) }))),
    ),
    'sfa newAct/queryActeDetail': promotionDetail,
    'sfa newAct/queryGoodsList': promotionGoods,
    'sfa actOrder/queryActInfo': campaignInfo,
    'sfa actOrder/queryActGoodsList': answer(({ actId }, world) =>
      ok(offersOf(world, Number(actId)).map(({ sku }) => ({ goodsSku: sku }))),
    ),
    'sfa manager/queryManagerInfo': managerOfStreet,
  },
  links: [
    { text: '优店券采购', as: 'remindedShop', page: '/sfa/pages/orderTrack/cgxd' },
    {
      text: '优店券采购：代客下单',
      as: 'provider',
      page: `/sfa/pages/orderTrack/cgxd?userId=100121&sfaUserId=${dealers.secondTier}&dkxd=1`,
    },
    { text: 'V7采购', as: 'shop', page: `${at}/placeOrderV7` },
    { text: '以旧换新：活动列表', as: 'provider', page: `${at}/placeOrderHdFWS`, handOver: themed('Orvel') },
    { text: '以旧换新：活动详情', as: 'provider', page: `${at}/placeOrderHdFWS-detail?id=7105` },
    { text: '以旧换新：终端自己抢购', as: 'shop', page: `${at}/placeOrderHd?id=7103`, handOver: themed('ZV') },
    {
      text: '以旧换新：为终端抢购',
      as: 'provider',
      page: `${at}/placeOrderHd?id=7101&userId=100201&dealerId=${dealers.shop}`,
    },
    { text: '订货首页', as: 'shop', page: `${at}/home` },
    { text: '订货首页：未注册', as: 'shop', page: `${at}/home?type=noId` },
    { text: '订货首页：区域未开通', as: 'shop', page: `${at}/home?type=nodistance` },
    { text: '活动图片', as: 'shop', page: `${at}/HdImg` },
    { text: '新年促销：终端下单', as: 'shop', page: `${at}/activity` },
    { text: '新年促销：服务商送货', as: 'provider', page: `${at}/activity` },
  ],
} satisfies Area
