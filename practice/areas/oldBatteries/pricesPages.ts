/*
 * Offers links that open the price board and the price editors under different accounts. The rule
 * editor needs rows to start from, so `links` takes the world and reads the provider's own prices,
 * which must have been set up before.
 */
import { ownPriceRows } from '../../oldBatteries/prices'
import { companies } from '../../oldBatteries/units'
import type { Area } from '../../practice'

const board = '/recycle/pages/recycleP'
const editors = '/recycle/pages/batterRecycle/'

export default {
  title: '旧电订单',
  after: ['oldBatteries/prices'],
  links: world => [
    { text: '回收价格：服务商', as: 'provider', page: board },
    { text: '回收价格：终端', as: 'shop', page: board },
    { text: '发布回收价格：业务经理', as: 'manager', page: editors + 'modifyRuleTWJL' },
    { text: '发布价格：集中转运点', as: 'transferPoint', page: editors + 'modifyRuleTWJL' },
    {
      text: '修改计价规则',
      as: 'centre',
      page: editors + 'modifyRule',
      handOver: { priceDefault: { priceType: 'ZL', priceList: ownPriceRows(world, companies.provider) } },
    },
  ],
} satisfies Area
