/*
 * Keeps a count per campaign goods for each buyer and campaign, and turns those counts into reply
 * lines and supplier groups. `changeCart` writes the counts; `chosenIn` reads them back and looks
 * each offer up again, so prices come from the offers and not from the cart. `preOrder` takes such
 * lines, refuses with a text or sums them up by supplier.
 */
import { exact, sum } from '@/common/values/numbers'
import type { World } from '../practice'
import { total, type Fields } from './answer'
import { findOffer, offerRow, type Offer } from './campaigns'
import { dealerOf, noSupplier, type Dealer } from './dealers'
import { goodsOf } from './goods'

declare module '../practice' {
  interface World {
    /** By buyer and campaign, "300201 0": the counts by `actGoodsId`, in the order they were chosen. */
    salesCarts: Map<string, Map<string, number>>
  }
}

export interface Chosen {
  offer: Offer
  count: number
}

export function cartOf({ salesCarts }: World, buyerId: string, actId: number) {
  const key = `${buyerId} ${actId}`
  // Even a read stores the empty map, so `changeCart` can alter the returned map in place.
  if (!salesCarts.has(key)) salesCarts.set(key, new Map())
  return salesCarts.get(key)!
}

export const chosenIn = (world: World, buyer: Dealer, actId: number): Chosen[] =>
  [...cartOf(world, buyer.id, actId)].flatMap(([actGoodsId, count]) => {
    const offer = findOffer(world, actId, { actGoodsId })
    // An id without an offer is skipped here but stays in the cart.
    return offer ? [{ offer, count }] : []
  })

/** The two coupon carts name a line by the id of the campaign goods. */
export const cartLines = (world: World, buyer: Dealer, actId: number) =>
  chosenIn(world, buyer, actId).map(({ offer, count }) => ({
    ...offerRow(offer),
    ...([5, 6].includes(actId) && { goodsSku: offer.actGoodsId }),
    goodsCount: count,
  }))

const mostOfOne = 9999

/** Gives a text when it refuses. */
export function changeCart(world: World, buyer: Dealer, fields: Fields) {
  const { goodsType, goodsCount } = fields
  const actId = Number(fields.actId)
  const cart = cartOf(world, buyer.id, actId)
  if (goodsType === 'del' || goodsType === 'delAll') return void cart.clear()
  if (goodsType !== 'upd' && goodsType !== 'add') return '操作类型不正确'
  const offer = findOffer(world, actId, fields)
  if (!offer) return '商品不存在或已下架'
  if (!(goodsType === 'upd' ? /^-?1$/ : /^\d+$/).test(goodsCount)) return '商品数量不正确'
  // "upd" is a step and "add" a new total: on a count of 3, "upd" with -1 gives 2, while "add"
  // with 5 gives 5.
  const count = Number(goodsCount) + (goodsType === 'upd' ? (cart.get(offer.actGoodsId) ?? 0) : 0)
  if (count > mostOfOne) return `单个商品最多购买${mostOfOne}件`
  // Zero or less removes the line, so no stored count is below 1.
  if (count > 0) cart.set(offer.actGoodsId, count)
  else cart.delete(offer.actGoodsId)
}

/** One group for each supplier. Who orders for another delivers it all; gifts stand in no group. */
export function preOrder(world: World, buyer: Dealer, chosen: Chosen[], orderer?: Dealer) {
  const groups = new Map<string | undefined, Chosen[]>()
  for (const line of chosen.filter(({ offer }) => !offer.gift)) {
    // The supplier of the goods goes before the buyer's own, so one cart can split into several
    // groups.
    const id =
      orderer && orderer.id !== buyer.id ? orderer.id : (goodsOf(line.offer.sku).supplierId ?? buyer.supplierId)
    groups.set(id, [...(groups.get(id) ?? []), line])
  }
  // One line without a known supplier refuses the whole order; the `!` below relies on this.
  if ([...groups.keys()].some(id => !dealerOf(world, id))) return noSupplier
  return [...groups].map(([id, lines]) => ({
    distId: id,
    distName: dealerOf(world, id)!.name,
    count: total(lines, line => line.count),
    amount: sum(...lines.map(({ offer, count }) => exact(offer.price).times(count))).toNumber(),
    data: lines.map(({ offer, count }) => ({
      ...offerRow(offer),
      goodsCount: count,
      isShowPrice: offer.certificate ? 1 : 0,
      goodsCertificate: offer.certificate ?? '',
    })),
  }))
}
