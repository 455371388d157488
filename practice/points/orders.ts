import type { ReceiverAddress } from '@/jsIndex/addresses/records'
import type { PointsOrderDetail, PointsOrderPlatform } from '@/jsIndex/orders/records'
import { timeText, type World } from '../practice'
import { idsOf, userByAccount } from '../users'
import { shopGoods, type PointsShopGoods } from './goods'

export interface StoredPointsOrder {
  orderId: string
  /** The points account that owns it. */
  owner: string
  platform: PointsOrderPlatform
  state: number
  goods: PointsShopGoods
  count: number
  freight: number
  message: string
  started: string
  sent?: string
  ended?: string
  address?: ReceiverAddress
}

declare module '../practice' {
  interface World {
    /** The newest first. */
    pointsOrders: StoredPointsOrder[]
    /** The addresses of each points account. */
    receivers: Map<string, ReceiverAddress[]>
  }
}

const day = 86_400_000

const stateTexts: Record<number, string> = {
  [-10]: '已取消',
  10: '待支付',
  15: '待提交',
  20: '待发货',
  30: '待收货',
  40: '已完成',
}

export const nextOrderId = ({ pointsOrders }: World) =>
  String(Math.max(...pointsOrders.map(({ orderId }) => Number(orderId))) + 1)

export const priceOf = ({ platform, goods, count, freight }: StoredPointsOrder) =>
  platform === 'DRAW' ? 0 : goods.goodsDiscountPrice * count + freight

export const defaultAddress = ({ receivers }: World, owner: string) =>
  receivers.get(owner)?.find(({ dIsDefault }) => String(dIsDefault) === '2') ?? receivers.get(owner)?.[0]

const goodsLine = ({ goods, count, platform }: StoredPointsOrder) => ({
  goodsMainImage: `/order/ImgBase/sys/DownFileServlet?id=${goods.goodsMainPhotoId}`,
  goodsName: goods.goodsName,
  skuInfo: '标准装',
  gsSkuInfo: '标准装',
  goodsIntegralPrice: platform === 'DRAW' ? 0 : goods.goodsDiscountPrice,
  goodsCount: count,
  refundNum: 0,
})

export const orderRow = (order: StoredPointsOrder) => ({
  orderId: order.orderId,
  orderOutId: `DH${order.orderId}`,
  orderStatus: order.state,
  orderStatusRemark: stateTexts[order.state],
  integralPrice: priceOf(order),
  integralDealerOrderGoodsList: [goodsLine(order)],
  integralDealerOrderDistribution: order.sent ? { sendTime: order.sent } : null,
})

export function orderDetail(order: StoredPointsOrder): PointsOrderDetail {
  const { address } = order
  return {
    orderdto: {
      orderOutId: `DH${order.orderId}`,
      orderNo: `DH${order.orderId}`,
      orderStatus: order.state,
      orderStatusRemark: stateTexts[order.state],
      orderRemark: order.message,
      freightPrice: order.freight,
      integralPrice: priceOf(order),
      orderStartTime: order.started,
      orderEndTime: order.ended ?? '',
      dealerId: order.owner,
    },
    orderGoods: [goodsLine(order)],
    delivery: address
      ? {
          receiverName: address.dReceiverName,
          receiverMobile: address.dReceiverMobile,
          receiverState: address.dReceiverProvince,
          receiverCity: address.dReceiverCity,
          receiverDistrict: address.dReceiverDistrict,
          receiverAddress: address.dReceiverAddress,
        }
      : null,
    distribution: order.sent ? { sendTime: order.sent } : null,
  }
}

/** Sends an order off. */
export function send(order: StoredPointsOrder, time = Date.now()) {
  order.state = 30
  order.sent = timeText(time)
}

const home: ReceiverAddress = {
  dOrderReceiverId: '7701',
  dReceiverName: '刘敏',
  dReceiverMobile: '13800000002',
  dReceiverProvince: '湖北省',
  dReceiverCity: '武汉市',
  dReceiverDistrict: '江岸区',
  dReceiverAddress: '解放大道 1560 号附 6 号宏顺汽修',
  dReceiverZip: '430010',
  dIsDefault: '2',
  dExt1: '420102',
}

/** Orders in every state. `provider` has no address yet; `shop` has two. */
export function addPointsOrders(world: World) {
  world.receivers ??= new Map([
    [
      idsOf(userByAccount(world, 'shop')!.record.userId).points,
      [
        home,
        {
          ...home,
          dOrderReceiverId: '7702',
          dReceiverName: '刘敏（家）',
          dIsDefault: '1',
          dReceiverAddress: '后湖大道 12 号 3 栋 601',
        },
      ],
    ],
  ])
  if (world.pointsOrders) return
  const samples: [account: string, state: number, days: number, platform?: PointsOrderPlatform][] = [
    ['provider', 10, 0],
    ['provider', 20, 1],
    ['provider', 30, 3],
    ['provider', 30, 33],
    ['provider', 40, 60],
    ['provider', -10, 70],
    ['shop', 20, 1],
    ['shop', 30, 4],
    ['provider', 15, 0, 'DRAW'],
    ['provider', 40, 45, 'DRAW'],
    ['shop', 15, 2, 'DRAW'],
  ]
  world.pointsOrders = samples.map(([account, state, days, platform = 'SELF'], at) => {
    const time = Date.now() - days * day
    const order: StoredPointsOrder = {
      orderId: String(65001 + at),
      owner: idsOf(userByAccount(world, account)!.record.userId).points,
      platform,
      state,
      goods: shopGoods[at * 3],
      count: at === 2 ? 3 : 1,
      freight: 0,
      message: at === 2 ? '请周末送货，店里平时人少' : '',
      started: timeText(time),
      ...(state !== 15 && { address: home }),
    }
    if (state >= 30) send(order, time + 2 * day)
    if (state === 40) order.ended = timeText(time + 6 * day)
    order.state = state
    return order
  })
}
