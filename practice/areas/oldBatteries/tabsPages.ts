/*
 * Offers links to the tab pages for buying and selling old batteries and to the recycling centre.
 * Some pages appear twice under different accounts, because the account is what differs there, not
 * the address.
 */
import type { Area } from '../../practice'

const tabs = '/recycle/pages/tabBar/'
const centrePage = '/recycle/pages/recycle'

export default {
  title: '旧电订单',
  after: ['oldBatteries/accounts'],
  links: [
    { text: '收旧电：收储中心', as: 'centre', page: tabs + 'batteryRecycle/batteryRecycle' },
    { text: '收旧电：集中转运点', as: 'transferPoint', page: tabs + 'batteryRecycle/batteryRecycle' },
    { text: '收旧电：回收工厂', as: 'plant', page: tabs + 'batteryRecycle/batteryRecycleFactory' },
    { text: '卖旧电：回收网点', as: 'outlet', page: tabs + 'batterySale/batterySale' },
    { text: '回收中心：服务商', as: 'provider', page: centrePage },
    { text: '回收中心：终端', as: 'shop', page: centrePage },
  ],
} satisfies Area
