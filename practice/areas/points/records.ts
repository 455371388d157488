/*
 * Lists practice links to the points mall's order, logistics, payment and web pages, built by one
 * helper that fills in the shared path and user.
 */
import type { Area, Link } from '../../practice'

/**
 * The page is relative: 'psd' becomes '/jsIndex/pages/psd'. The link opens as provider unless
 * another user is given, as for the employee's records.
 */
const link = (text: string, page: string, as = 'provider', handOver?: Record<string, unknown>): Link => ({
  text,
  as,
  page: `/jsIndex/pages/${page}`,
  handOver,
})

export default {
  title: '积分商城',
  after: ['points/mall'],
  links: [
    link('兑换记录', 'integral/list?platform=SELF'),
    link('抽奖订单', 'integral/list?platform=DRAW'),
    link('员工的兑换记录', 'integral/list?platform=SELF', 'employee'),
    link('订单详情：待支付', 'integral/detail?orderId=65001'),
    link('订单详情：待收货', 'integral/detail?orderId=65003'),
    link('物流记录', 'logistics?orderId=65003'),
    link('支付结果：成功', 'integral/paySucc?orderId=65002'),
    link('支付结果：失败', 'integral/payFail?orderId=65001'),
    link('积分网页', 'psd', 'employee', {
      weburl: '{origin}/order/integralshop/dealer/order/integral.jsp?dealerlvl=15&businessType=1&unit=jf',
    }),
    link('积分商城网页', 'jfsc'),
    link('金币兑换礼品', 'pointReward?ky=1280'),
  ],
} satisfies Area
