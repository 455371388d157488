import { sum } from '@/common/values/numbers'
import type { World } from '../practice'
import { addOrder, pricedLine, states, type OutOrder } from './orders'
import { listFor, priceOf } from './prices'
import { holdBatteries, releaseBatteries, type StockBattery } from './stock'
import type { Unit } from './units'

/**
 * Sells coded batteries, one line for each type at the buyer's prices. Gives the order, or why there is none.
 *
 * @param edited the order whose batteries these replace
 */
export function sellBatteries(world: World, seller: Unit, buyer: Unit, batteries: StockBattery[], edited?: OutOrder) {
  const list = listFor(world, buyer, seller)
  const types = [...new Set(batteries.map(battery => battery.goodsType))]
  const unpriced = types.find(type => !priceOf(list, type))
  if (unpriced) return `该单位未维护${unpriced}的价格`
  const lines = types.map(type => {
    const group = batteries.filter(battery => battery.goodsType === type)
    const total = (field: 'goodsWeight' | 'goodsAh' | 'goodsJb') => sum(...group.map(battery => battery[field]))
    return pricedLine(
      { ...priceOf(list, type)!, type },
      {
        tonnes: total('goodsWeight').div(1000),
        count: group.length,
        ah: total('goodsAh').toNumber(),
        plates: total('goodsJb').toNumber(),
      },
    )
  })
  if (edited) releaseBatteries(world, edited.outId)
  const order = addOrder(world, { ...edited, seller, buyer, lines, status: states.open })
  holdBatteries(batteries, order.outId)
  return order
}
