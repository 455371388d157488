import { sampleOrders } from '../../oldBatteries/samples'
import type { Area } from '../../practice'

const { withCoupons, withAdvance, couponsUsed } = sampleOrders
const detail = (outId: string) => `/recycle/pages/JZZYDSale/orderDet?outId=${outId}`

export default {
  title: '旧电回收',
  after: ['oldBatteries'],
  links: [
    { text: '转运点订单：待入库', as: 'transferPoint', page: detail(withCoupons) },
    { text: '转运点订单：已完成，工厂代付', as: 'transferPoint', page: detail(couponsUsed) },
    { text: '转运点订单：卖方', as: 'provider', page: detail(withAdvance) },
    { text: '转运点订单：业务经理', as: 'manager', page: `${detail(withCoupons)}&orderType=rk&ywjl=1` },
  ],
} satisfies Area
