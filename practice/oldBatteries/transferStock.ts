import type { World } from '../practice'
import { types } from './catalogue'
import { obtainedCoupons } from './coupons'
import { dayText } from './prices'
import { addStockLine, type StockLine } from './stock'
import type { TransferLine } from './transfers'
import { companies } from './units'

declare module './stock' {
  interface StockLine {
    /** The reward that was advanced for a line of no order, and its warranty cards. */
    ltqPrice?: number
    warrantList?: TransferLine['warrantList']
  }
}

/** A stock line as the transfer form gets it, with the cards, reward and coupons of the order that brought it. */
export function stockLineRow(world: World, line: StockLine) {
  const order = world.outOrders.get(line.outId ?? '')
  const lot = obtainedCoupons(world, line.goodsRecordId).find(it => it.order === order && it.type === line.goodsType)
  // A transfer point has made the reward good; a provider still holds it, once for the whole order.
  const holdsReward = order?.buyer.platform === 'SCZX' && world.stockLines.find(it => it.outId === line.outId) === line
  return {
    ...line,
    goodsSource: order?.purchaseIds ? '3' : '1',
    hasCashCoupon: lot?.usable ? 1 : 0,
    cashCouponId: lot?.usable ? lot.order.outId : '',
    ltqPrice: line.ltqPrice ?? ((holdsReward && order.krqPrice) || ''),
    warrantList: line.warrantList ?? order?.cards.map(card => ({ ...card, warranty_id: card.warranty_no })) ?? [],
  }
}

const cards = (...numbers: number[]) =>
  numbers.map(number => ({
    warranty_id: String(880200 + number),
    warranty_no: `ZB260400${number}`,
    warranty_time: `${dayText(30 - number)} 09:30:00`,
    reward_price: 8,
  }))

/** The provider's lines share warranty cards, one carries a reward; the transfer point has stock with coupons. */
export function addCampaignStock(world: World) {
  const own = (type: string) =>
    world.stockLines.find(line => line.goodsRecordId === companies.provider && line.goodsType === type)!
  own(types.above80).warrantList = cards(1, 2, 3)
  own(types.below80).warrantList = cards(2, 4)
  addStockLine(world, {
    goodsRecordId: companies.provider,
    goodsType: types.above80,
    goodsCanuseWeight: 0.14,
    goodsSaleRecordName: '洪山区光谷顺达汽车电器维修服务部（民族大道二店）',
    goodsReceiverTime: `${dayText(2)} 15:20:00`,
    ltqPrice: 56,
  })
  for (const { order, type, usable } of obtainedCoupons(world, companies.transferPoint))
    if (usable > 0)
      addStockLine(world, {
        goodsRecordId: companies.transferPoint,
        goodsType: type,
        goodsCanuseWeight: usable,
        goodsSaleRecordName: order.seller.name,
        goodsReceiverTime: order.addTime,
        outId: order.outId,
      })
}
