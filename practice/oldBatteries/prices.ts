import type { PricingMode } from '@/common/values/prices'
import { timeText, type World } from '../practice'
import { typeRows, types } from './catalogue'
import { companies, type Unit } from './units'

/** Whom a price is paid to: 1 second-tier dealers, 2 terminals. */
export type PriceKind = 1 | 2

export interface Price {
  /** A battery type, or `allTypes`. */
  type: string
  mode: PricingMode
  price: number
}

/** One saved list. It holds from its day until the next one of its owner and kind. */
interface PriceList {
  /** A company id, or `standard`. */
  owner: string
  kind: PriceKind
  day: string
  prices: Price[]
}

declare module '../practice' {
  interface World {
    /** The oldest first. */
    priceLists: PriceList[]
  }
}

export const allTypes = '全部类型'
/** The owner of what a manager publishes. */
export const standard = 'standard'
export const bothKinds: PriceKind[] = [1, 2]

export const dayText = (daysAgo = 0) => timeText(new Date().setDate(new Date().getDate() - daysAgo)).slice(0, 10)

export const publish = ({ priceLists }: World, owner: string, kind: PriceKind, prices: Price[]) =>
  void priceLists.push({ owner, kind, day: dayText(), prices })

export const listInForce = ({ priceLists }: World, owner: string, kind: PriceKind, day = dayText()) =>
  priceLists.filter(list => list.owner === owner && list.kind === kind && list.day <= day).at(-1)

/** The list by which a unit buys from a seller. A factory has one price for all. */
export const listFor = (world: World, buyer: Unit, seller?: Unit) =>
  listInForce(world, buyer.id, buyer.platform !== 'HSGC' && seller?.platform === 'HSWD' ? 2 : 1)

export const priceOf = (list: PriceList | undefined, type: string) =>
  list?.prices.filter(price => price.type === allTypes || price.type === type).at(-1)

export const priceRows = (...lists: (PriceList | undefined)[]) =>
  lists.flatMap(list =>
    (list?.prices ?? []).map(({ type, mode, price }) => ({
      gpRuleId: typeRows.find(row => row.typeName === type)?.typeId ?? 0,
      gpRuleName: type,
      gpSaleRuleCode: mode,
      gpPrice: price,
      gpUserType: list!.kind,
    })),
  )

export const ownPriceRows = (world: World, owner: string) =>
  priceRows(...bothKinds.map(kind => listInForce(world, owner, kind)))

export function samplePriceLists(): PriceList[] {
  const list = (owner: string, kind: PriceKind, ...rows: [string, number, PricingMode?][]) => ({
    owner,
    kind,
    day: dayText(1),
    prices: rows.map(([type, price, mode = 'ZL']): Price => ({ type, mode, price })),
  })
  const { above80, below80, eBike, motorcycle, ups } = types
  return [
    list(standard, 1, [above80, 8600], [below80, 8500], [eBike, 9100], [motorcycle, 7400]),
    list(standard, 2, [above80, 8350], [below80, 2.1, 'AH'], [eBike, 4.5, 'JB'], [motorcycle, 18, 'ZS']),
    list(companies.provider, 1, [above80, 8550], [below80, 8450]),
    list(companies.provider, 2, [allTypes, 8350]),
    list(companies.transferPoint, 1, [above80, 8900], [below80, 8800], [eBike, 9300]),
    list(companies.transferPoint, 2, [allTypes, 8600]),
    list(companies.plant, 1, [allTypes, 9250]),
    ...bothKinds.flatMap(kind => [
      list(companies.otherCentre, kind, [above80, 8400]),
      list(companies.farCentre, kind, [above80, 8300], [below80, 2.2, 'AH'], [eBike, 9000], [ups, 12, 'JB']),
    ]),
  ]
}
