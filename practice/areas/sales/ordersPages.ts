/*
 * Lists links to the order list and to the details of sample orders, one for each of several
 * states. The order ids come from sampleOrders, and the type in the query differs between
 * provider, shop and rep views.
 */
import type { Area } from '../../practice'
import { sampleOrders } from '../../sales/samples'

const list = '/sfa/pages/orderTrack/orderTrackList'
/**
 * The parameter type admits just names found in sampleOrders, so a mistyped state fails to compile
 * instead of opening an order with the id undefined. The query is added after an ampersand and
 * must not bring its own.
 */
const detail = (order: keyof typeof sampleOrders, query: string) =>
  `/sfa/pages/orderTrack/orderDetail?orderId=${sampleOrders[order]}&${query}`

/**
 * The account in each link has to fit the order it opens, because the page is shown as that user.
 */
export default {
  title: '新电池订单',
  after: ['sales/records'],
  links: [
    { text: '配送列表', as: 'provider', page: `${list}?home=ps` },
    { text: '配送列表：一个月120单', as: 'largeProvider', page: list },
    { text: '采购列表', as: 'shop', page: `${list}?home=cg` },
    { text: '订单详情：待接单', as: 'provider', page: detail('toTake', 'type=ps') },
    { text: '订单详情：抢单', as: 'provider', page: detail('toGrab', 'type=ps') },
    { text: '订单详情：部分配送', as: 'shop', page: detail('partly', 'type=cg') },
    { text: '业务员的订单：待确认', as: 'fieldrep', page: detail('toConfirm', 'type=gz') },
    { text: '业务员的订单：待派单', as: 'fieldrep', page: detail('toAssign', 'type=gz') },
    { text: '业务员的订单：待抢单', as: 'fieldrep', page: detail('toGrab', 'type=gz') },
    { text: '业务员的订单：待发货', as: 'fieldrep', page: detail('toShip', 'type=gz') },
    { text: '业务员的订单：待收货', as: 'fieldrep', page: detail('toReceive', 'type=gz') },
    { text: '业务员的订单：已完成', as: 'fieldrep', page: detail('received', 'type=gz') },
    { text: '业务员的订单：已作废', as: 'fieldrep', page: detail('repCancelled', 'type=gz') },
    { text: '业务员的订单：交易关闭', as: 'fieldrep', page: detail('repClosed', 'type=gz') },
    { text: '业务经理的采购订单', as: 'manager', page: '/sfa/pages/orderYWJL/orderCG' },
    {
      text: '派单：选择服务商',
      as: 'fieldrep',
      page: `/sfa/pages/placeOrder/pickService?orderId=${sampleOrders.toAssign}&dealerId=300201&managerId=800403`,
    },
  ],
} satisfies Area
