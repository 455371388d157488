/*
 * Offers links to the order detail page, one for each situation worth seeing, opened as the
 * account that plays that part. The orders themselves are samples known by name, so the ids stay
 * in one place.
 */
import { sampleOrders } from '../../oldBatteries/samples'
import type { Area, Link } from '../../practice'

/**
 * `more` is glued to the end of the address, so it must start with '&', as in '&suFlag=1'. A name
 * that is not a key of `sampleOrders` fails to compile.
 */
const link = (text: string, as: string, order: keyof typeof sampleOrders, more = ''): Link => ({
  text: `订单详情：${text}`,
  as,
  page: `/recycle/pages/batterySale/saleOrderDetail?outId=${sampleOrders[order]}${more}`,
})

export default {
  title: '旧电订单',
  links: [
    link('收货，四种计价方式', 'provider', 'everyMode'),
    link('收货，消耗质保卡', 'provider', 'withCards'),
    link('收货，卖方有库存', 'centre', 'fromCentre'),
    link('收货，工厂代付', 'transferPoint', 'shopToTransferPoint'),
    link('车主待收款', 'shop', 'fromCarOwner'),
    link('刚创建的换新订单', 'shop', 'tradeIn', '&suFlag=1'),
    link('新电池已配送', 'shop', 'tradeInDelivered'),
    link('卖方确认', 'shop', 'received', '&nochange=1'),
    link('工厂已付款', 'provider', 'paid'),
    link('已打卡', 'shop', 'checkedIn'),
    link('业务经理查看', 'manager', 'received', '&orderType=rk&ywjl=1'),
  ],
} satisfies Area
