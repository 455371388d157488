/*
 * Offers links to the goods, order and address pages of the points mall, under the provider's or
 * the shop's account. The ids in the addresses name goods and receivers that have to exist in the
 * world.
 */
import type { Area, Link } from '../../practice'

const link = (text: string, as: string, page: string): Link => ({ text, as, page: `/jsIndex/pages/${page}` })

export default {
  title: '积分商城',
  after: ['points/mall'],
  links: [
    link('商品详情', 'provider', 'home/goodsDetail?goodsId=8201'),
    link('商品详情（已下架）', 'provider', 'home/goodsDetail?goodsId=8203'),
    link('确认兑换（无收货地址）', 'provider', 'home/orderConfirm?goodsId=8201&goodsCount=1&gsId=820101'),
    link('确认兑换（有运费）', 'shop', 'home/orderConfirm?goodsId=8202&goodsCount=2&gsId=820201'),
    link('收货地址', 'shop', 'integral/deliveryList'),
    link('新增收货地址', 'provider', 'integral/deliveryEdit?rid=0'),
    link('编辑收货地址', 'shop', 'integral/deliveryEdit?rid=7701'),
  ],
} satisfies Area
