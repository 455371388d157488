import { timeText, type World } from '../practice'
import { allGoods, goodsFields, goodsOf, skus } from './goods'

/** A goods as the catalogue or a campaign sells it. */
export interface Offer {
  /** The cart that takes it; 0 is the catalogue's. */
  actId: number
  campaignId?: string
  actGoodsId: string
  sku: string
  price: number
  /** The trade-in reward, which is shown in place of the price. */
  certificate?: number
  /** Shop coupons that one piece earns. */
  couponReward?: number
  gift?: true
  /** The trade-in voucher that one piece earns, in yuan, and the most pieces for all buyers. */
  voucher?: number
  limit?: number
}

export interface SalesCampaign {
  id: string
  actId: number
  name: string
  brand: string
  startTime: string
  endTime: string
  /** The fewest pieces of one order, the most for one buyer, and the most for all. */
  minimum?: number
  quota?: number
  stock?: number
  offers: Offer[]
}

declare module '../practice' {
  interface World {
    salesCampaigns: Map<string, SalesCampaign>
  }
}

export const catalogueOffers = allGoods
  .filter(goods => !goods.unlisted)
  .map(({ sku, price }, at): Offer => ({ actId: 0, actGoodsId: String(6001 + at), sku, price }))

export const offersOf = ({ salesCampaigns }: World, actId: number) =>
  actId ? [...salesCampaigns.values()].flatMap(each => (each.actId === actId ? each.offers : [])) : catalogueOffers

/** By its id where a request has one; some pages send the SKU alone, some the id in its place. */
export function findOffer(world: World, actId: number, named: { actGoodsId?: unknown; goodsSku?: unknown }) {
  const offers = offersOf(world, actId)
  return (
    offers.find(offer => offer.actGoodsId === String(named.actGoodsId)) ??
    offers.find(offer => [offer.sku, offer.actGoodsId].includes(String(named.goodsSku)))
  )
}

export function offerRow({ actId, actGoodsId, sku, price }: Offer) {
  const goods = goodsOf(sku)
  return { ...goodsFields(goods), lsjPrice: goods.retail, zdsPrice: price, actId, actGoodsId }
}

export function sampleCampaigns() {
  const inDays = (days: number, time: string) => `${timeText(Date.now() + days * 86_400_000).slice(0, 10)} ${time}`
  function campaign(
    [id, actId, name, brand]: [id: string, actId: number, name: string, brand: string],
    offers: [sku: string, more?: Partial<Offer>][],
    { from = -20, to = 25, ...limits }: Partial<SalesCampaign> & { from?: number; to?: number } = {},
  ): SalesCampaign {
    return {
      id,
      actId,
      name,
      brand,
      startTime: inDays(from, '00:00:00'),
      endTime: inDays(to, '23:59:59'),
      ...limits,
      offers: offers.map(([sku, more], at) => ({
        actId,
        campaignId: id,
        actGoodsId: `${id}${at + 1}`,
        sku,
        price: goodsOf(sku).price,
        ...more,
      })),
    }
  }
  const limited = { quota: 5, stock: 2000 }
  return [
    campaign(['7001', 1, 'Karsto新年钜惠', 'Karsto'], [[skus.left], [skus.right], [skus.low]], {
      minimum: 3,
      stock: 200,
    }),
    campaign(
      ['7101', 2, 'Karsto以旧换新', 'Karsto'],
      [
        [skus.agm60, { price: 560 }],
        [skus.agm80, { certificate: 80 }],
      ],
      limited,
    ),
    campaign(['7103', 2, 'ZV以旧换新', 'ZV'], [[skus.zv60, { price: 226 }]], limited),
    campaign(['7104', 2, 'Orvel以旧换新', 'Orvel'], [[skus.efb, { price: 299 }]], limited),
    campaign(['7105', 2, 'Karsto以旧换新', 'Karsto'], [[skus.plain60, { certificate: 50 }]], {
      ...limited,
      from: -40,
      to: -2,
    }),
    campaign(['7106', 2, 'ZV以旧换新', 'ZV'], [[skus.truck, { price: 990 }]], { ...limited, from: 10, to: 40 }),
    campaign(['7003', 3, '船用电池订货会', 'Karsto'], [[skus.marine]]),
    campaign(['7107', 4, '买机油送Orvel电池', 'Karsto'], [[skus.oil], [skus.efb, { price: 0, gift: true }]], {
      stock: 66,
    }),
    campaign(
      ['7102', 5, 'Karsto以旧换新券奖励', 'Karsto'],
      [
        [skus.agm60, { voucher: 30, limit: 40 }],
        [skus.plain60, { voucher: 20, limit: 60 }],
        [skus.agm80, { voucher: 30, limit: 25 }],
        [skus.v7small, { voucher: 10, limit: 0 }],
      ],
      { quota: 20 },
    ),
    campaign(
      ['7108', 5, 'ZV以旧换新券奖励', 'ZV'],
      [
        [skus.zv60, { voucher: 15, limit: 50 }],
        [skus.truck, { voucher: 40, limit: 12 }],
      ],
      { quota: 30 },
    ),
    campaign(
      ['7006', 6, '优店券采购', 'Karsto'],
      [[skus.agm60, { couponReward: 30 }], [skus.agm80, { couponReward: 45 }], [skus.zv60], [skus.truck]],
    ),
  ]
}
