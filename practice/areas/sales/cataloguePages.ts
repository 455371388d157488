/*
 * Lists links that open the goods selection, search and VIN pages under different accounts. Most
 * state sits in the query; two links also pass values through handOver, such as the shop being
 * ordered for.
 */
import type { Area } from '../../practice'

const pages = '/sfa/pages/placeOrder'

export default {
  title: '新电池订单',
  after: ['sales/records'],
  links: [
    { text: '选择商品', as: 'shop', page: `${pages}/placeOrder` },
    {
      text: '选择商品：代客下单，现金奖励',
      as: 'provider',
      page: `${pages}/placeOrder?zckt=1`,
      handOver: { zdsuserRecordId: '300201', shopName: '江岸区宏顺汽车维修店' },
    },
    {
      text: '选择商品：按VIN码',
      as: 'severalShop',
      page: `${pages}/placeOrder?index=3`,
      handOver: { vincode: 'LSVAG2180E2100001' },
    },
    { text: '搜索商品', as: 'shop', page: `${pages}/searchGoods?keyWord=AGM` },
    { text: '获取Vin码', as: 'shop', page: `${pages}/getVinCode` },
  ],
} satisfies Area
