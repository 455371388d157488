/*
 * Plays the prize draws for points: it shows the prizes, takes the payment, decides the result and
 * lets the winner confirm the prize order. Both ways of drawing pay first and then go through
 * `draw`, which shares one count per account in `world.draws`. A win creates an order in
 * `world.pointsOrders`, which stays in state 15 until it gets an address.
 */
import { done, refused, type Area, type Handler, type Link, type World } from '../../practice'
import { shopGoods } from '../../points/goods'
import { defaultAddress } from '../../points/orders'
import { addPrizeOrder, playerOf } from '../../points/prizes'
import { balanceOf, book } from '../../points/purses'
import { taskDone, taskPage, taskRefused } from '../../points/taskPage'
import { userByAccount } from '../../users'

declare module '../../practice' {
  interface World {
    /** How often each points account has drawn. */
    draws: Map<string, number>
  }
}

const cost = 200
const prizes = [
  { prizeLvl: '一等奖', goods: shopGoods[12] },
  { prizeLvl: '二等奖', goods: shopGoods[23] },
  { prizeLvl: '三等奖', goods: shopGoods[0] },
]

/**
 * The prize of each listed winner goes round the three prizes, so the fourth name gets the first
 * prize again (3 % 3 = 0).
 */
const info: Handler = ({ call }, world) =>
  done({
    prizeList: prizes.map(({ prizeLvl, goods }) => ({ prizeLvl, prizeText: goods.goodsName })),
    intgralVal: String(balanceOf(world, String(call!.workerId))),
    drawCust: String(cost),
    drawList: ['王', '王五', '欧阳小明', '13812345678'].map((contactName, at) => ({
      contactName,
      prizeText: prizes[at % 3].goods.goodsName,
    })),
  })

/** The first draw wins, the next does not, and so on. */
function draw(world: World, workerId: string) {
  const drawn = world.draws.get(workerId) ?? 0
  // Counted before the result is known, so a lost draw moves the turn on too; otherwise an account
  // that lost once would lose for good.
  world.draws.set(workerId, drawn + 1)
  if (drawn % 2) return refused('未中奖')
  // `drawn` is even here. Counts 0, 2 and 4 give the indexes 2, 1 and 0, so the third prize comes
  // first, then the second, then the first, and count 6 starts over with the third.
  const { prizeLvl, goods } = prizes[2 - ((drawn / 2) % 3)]
  const orderId = addPrizeOrder(world, workerId, goods)
  const prizePic = `ImgBase/sys/DownFileServlet?id=${goods.goodsMainPhotoId}`
  return done({ prizeLvl, prizeText: goods.goodsName, prizePic, orderId })
}

const drawForPoints: Handler = ({ call }, world) => {
  const workerId = String(call!.workerId)
  const player = playerOf(world, workerId)
  // A free draw is used up before any points are. A missing player or count becomes NaN, which is
  // not above 0, so points are charged. If the booking fails, nothing is drawn and the count
  // stays.
  if (Number(player?.userFreeCj) > 0) player!.userFreeCj = Number(player!.userFreeCj) - 1
  else if (!book(world, workerId, '积分抽奖', -cost)) return refused('积分不足')
  return draw(world, workerId)
}

const drawInCampaign: Handler = ({ call }, world) => {
  const workerId = String(call!.workerId)
  // Written as a negation so that a missing amount, which becomes NaN, is refused as well. A
  // negative one must not pass, since the minus below would turn it into a gain.
  if (!(Number(call!.jf) > 0)) return refused('活动不存在')
  return book(world, workerId, '幸运抽抽抽', -Number(call!.jf)) ? draw(world, workerId) : refused('积分不足')
}

/** Where a prize of the campaigns gets its address. */
const confirmPage: Handler = ({ method, query }, world) => {
  const order = world.pointsOrders.find(({ orderId }) => orderId === query.orderId)
  // GET only shows the page; any other method is the confirmation.
  if (method === 'GET') return taskPage('领取奖品', order?.goods.goodsName ?? '订单不存在', '确认领取')
  // A missing order fails this test too, so below it the order exists and still waits for its
  // address.
  if (order?.state !== 15) return taskRefused(order ? '该订单已提交' : '订单不存在')
  Object.assign(order, { state: 20, address: defaultAddress(world, order.owner) })
  return taskDone()
}

const link = (text: string, page: string, as = 'provider'): Link => ({ text, as, page })

export default {
  title: '积分抽奖',
  after: ['points/mall'],
  start(world) {
    world.draws ??= new Map()
    // Only an unset count becomes 1, so a free draw that was used up stays at 0 when the world
    // starts again.
    userByAccount(world, 'provider')!.record.userFreeCj ??= 1
  },
  endpoints: {
    'order dealer.frame.dealer/queryDrawActing': info,
    'order dealer.frame.dealer/queryDrawActingNew': info,
    'order dealer.frame.dealer/doDrawForPartner': drawForPoints,
    'order dealer.frame.dealer/doDrawForPartnerNew': drawInCampaign,
    'order integralshop/dealer/order/order_confirm_draw.jsp': confirmPage,
  },
  links: [
    link('积分幸运大抽奖', '/jsIndex/pages/jfcj'),
    link('积分幸运大抽奖（员工）', '/jsIndex/pages/jfcj', 'employee'),
    link('奖品订单：无收货地址', '/jsIndex/pages/integral/confirm?orderId=65009'),
    link('奖品订单：有收货地址', '/jsIndex/pages/integral/confirm?orderId=65011', 'shop'),
    ...[5, 6, 7].map(type => link(`幸运抽抽抽（活动${type}）`, `/jsIndex/pages/cj?type=${type}`)),
    link('幸运抽抽抽的奖品订单', '/partner/pages/jsIndex/confirmDraw?orderId=65011', 'shop'),
    link('积分清零公告', '/jsIndex/pages/jfgg'),
    link('积分购物车', '/partner/pages/jsIndex/shoppingCar'),
  ],
} satisfies Area
