/*
 * Offers links to the pages on which old batteries are sold from stock. Several of these pages
 * expect data that an earlier page would have collected, so `links` computes one hand-over from
 * the world and shares it among them: the shop's stock grouped by type, and a buyer with its
 * distance and prices. The other links carry what they need in their address.
 */
import { sum } from '@/common/values/numbers'
import { types } from '../../oldBatteries/catalogue'
import { listFor, priceRows } from '../../oldBatteries/prices'
import { sampleOrders } from '../../oldBatteries/samples'
import { batteriesOf, isInStock } from '../../oldBatteries/stock'
import { companies, kilometres, unitOf, unitRow } from '../../oldBatteries/units'
import type { Area, World } from '../../practice'

const pages = '/recycle/pages/batterySale'
const stockList = `${pages}/addBatterySaleList`
/**
 * Encoded because the type name goes into a query string, where a character such as & would
 * otherwise cut it short.
 */
const group = `typeName=${encodeURIComponent(types.below80)}`

/** The shop's whole stock, as the stock list hands it on. */
function selection(world: World) {
  const stock = batteriesOf(world, companies.shop).filter(isInStock)
  // The Set keeps the order of first appearance, so stock of types A, B, A gives two rows: A with
  // two batteries, then B with one.
  return [...new Set(stock.map(battery => battery.goodsType))].map(typeName => {
    const batteries = stock.filter(battery => battery.goodsType === typeName)
    const total = (field: 'goodsWeight' | 'goodsAh' | 'goodsJb') =>
      sum(...batteries.map(battery => battery[field])).toNumber()
    return {
      typeName,
      info: batteries.map(battery => ({
        goodsId: battery.goodsId,
        goodsHsNo: battery.goodsHsNo,
        goodsModel: battery.goodsModel,
        brandImgId: battery.goodsBrandImgId,
        brand: battery.goodsBrandName,
        time: battery.goodsReceiverTime,
      })),
      count: batteries.length,
      weight: total('goodsWeight'),
      AH: total('goodsAh'),
      JB: total('goodsJb'),
    }
  })
}

function buyer(world: World, id: string) {
  // Both ids come from the fixed companies, and the `!` relies on those units being in the world.
  const [unit, shop] = [unitOf(world, id)!, unitOf(world, companies.shop)!]
  // `listFor` takes the unit whose prices are wanted first and the one asking second, as the price
  // endpoint does.
  return { ...unitRow(unit), distance: kilometres(shop, unit), priceList: priceRows(listFor(world, unit, shop)) }
}

export default {
  title: '旧电订单',
  after: ['oldBatteries/orders'],
  links(world) {
    const handOver = { addBatteryArr: selection(world), unitViewInfo: buyer(world, companies.farCentre) }
    return [
      { text: '从库存卖旧电：终端商', as: 'shop', page: stockList },
      { text: '从库存卖旧电：服务商', as: 'provider', page: `${stockList}?toAdd=1` },
      { text: '修改订单里的旧电', as: 'outlet', page: `${stockList}?editId=${sampleOrders.outletBatteries}` },
      { text: '选择托盘旧电', as: 'centre', page: `${stockList}?addTp=1` },
      { text: '逐只选择旧电', as: 'shop', page: `${pages}/selectSaleList?${group}` },
      { text: '选择购买单位', as: 'shop', page: `${pages}/selctUnit`, handOver },
      { text: '新建销售订单', as: 'shop', page: `${pages}/addSaleList`, handOver },
      { text: '回收单位详情', as: 'shop', page: `${pages}/unitDetail?recordId=${companies.farCentre}`, handOver },
      { text: '已选旧电明细', as: 'shop', page: `${pages}/batteryDetail?${group}`, handOver },
      {
        text: '销售订单创建成功',
        as: 'shop',
        page: `${pages}/submitSuccess?orderId=${sampleOrders.everyMode}&orderNo=HS20260105910001&addTime=2026-01-05%2009:30:00`,
      },
    ]
  },
} satisfies Area
