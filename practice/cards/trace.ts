/*
 * Makes up a battery's route from the finished-goods store through the regional warehouse to the
 * provider and on to a shop. The shipments and the dealers' moves are both dated back from one
 * moment, so they agree with each other.
 */
import { timeText, type World } from '../practice'
import { dealerOf } from '../sales/dealers'
import { goodsOfCode, specOf, type Goods } from '../sales/goods'

const day = 86_400_000

/** A battery's way from the maker to the dealers. Each sale to a dealer is recorded by both sides. */
export function traceOf(world: World, code: string) {
  // The code has to belong to a known goods, though the battery itself may be missing from
  // newBatteries; defaults then fill in.
  const goods = goodsOfCode(code) as Goods
  const battery = world.newBatteries.get(code)
  const provider = dealerOf(world, battery?.providerId)
  const shop = dealerOf(world, battery?.shopId)
  // The last trail entry counts as the earliest, and without a trail the present is used. The T
  // makes the text an ISO date-time for parsing.
  const first = Date.parse((battery?.trail.at(-1)?.operateTime ?? timeText()).replace(' ', 'T'))
  const leaves = (document: string, days: number, from: string, to: string, address: string) => ({
    电池码: code,
    存货编码: goods.sku,
    规格: specOf(goods),
    品牌: goods.brand,
    出库时间: timeText(first - days * day),
    仓库: from,
    出库单据号: document,
    客户: to,
    收货地址: address,
  })
  const buyer = provider?.name ?? '武汉骏途蓄电池服务有限公司'
  // Used for the shipment and for the dealer's receipt a day later, so both sides show one
  // document: a code ending in 0007 gives CK26000702.
  const sold = `CK26${code.slice(-4)}02`
  const shipments = [
    leaves(`CK26${code.slice(-4)}01`, 40, '襄阳成品库', '华中区域仓', '武汉市东西湖区走马岭物流园 8 号'),
    leaves(sold, 12, '华中区域仓', buyer, provider?.address ?? '武汉市江汉区'),
  ]
  const move = (dh: string, sj: string, cj: string) => ({
    sj,
    dh,
    ck: `${buyer}仓库`,
    dw: buyer,
    kh: shop?.name ?? '',
    dz: shop?.address ?? '',
    cj,
  })
  const trail = battery?.trail ?? []
  return {
    barcodeCPK: shipments,
    data: [
      ...trail.map(({ operateName, operateTime }) => move(battery!.orderId ?? '', operateTime, operateName)),
      move('666', timeText(first), '其他场景扫码入库'),
      move(sold, timeText(first - 11 * day), '采购入库'),
    ],
  }
}
