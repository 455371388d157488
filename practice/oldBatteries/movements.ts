import { sum } from '@/common/values/numbers'
import { monthsAgo, type World } from '../practice'
import { types } from './catalogue'
import { isIn } from './orders'
import { batteriesOf } from './stock'
import { companies } from './units'

export const movementTypes = { in: 1, out: 2, addition: 3 }

/** Old batteries of one type that came into a company's stock, or left it. */
export interface Movement {
  invbType: number
  invbGoodsType: string
  /** Tonnes. */
  invbGoodsWeight: number
  /** The other party. */
  invbHsName: string
  invArrivalDate: string
  /** "2" for a trade-in. */
  invPurchaseType: string
}

type Facts = [kind: keyof typeof movementTypes, type: string, tonnes: number, name: string, time: string]

const movement = ([kind, type, tonnes, name, time]: Facts, isTradeIn = false): Movement => ({
  invbType: movementTypes[kind],
  invbGoodsType: type,
  invbGoodsWeight: tonnes,
  invbHsName: name,
  invArrivalDate: time,
  invPurchaseType: isTradeIn ? '2' : '1',
})

export const kilosInTonnes = (...kilos: number[]) =>
  sum(...kilos)
    .div(1000)
    .toNumber()

const ofOrders = ({ outOrders, stockLines }: World, unitId: string) =>
  [...outOrders.values()].flatMap(order => {
    const { outId, seller, buyer } = order
    if (!isIn(order, 'complete') || (buyer.id !== unitId && seller.id !== unitId)) return []
    const [kind, other] = buyer.id === unitId ? (['in', seller] as const) : (['out', buyer] as const)
    const time = stockLines.find(line => line.outId === outId)?.goodsReceiverTime ?? order.addTime
    return (order.receipt?.lines ?? order.lines).map(line =>
      movement([kind, line.og_goods_type, line.og_goods_weight, other.name, time], Boolean(order.purchaseIds)),
    )
  })

const ofTransfers = ({ transfers }: World, unitId: string) =>
  [...transfers.values()].flatMap(({ shipper, factory, settlement }) => {
    if (!settlement || (factory.id !== unitId && shipper.id !== unitId)) return []
    const [kind, other] = factory.id === unitId ? (['in', shipper] as const) : (['out', factory] as const)
    return settlement.lines.map(line =>
      movement([kind, line.tgGoodsType, line.tgGoodsWeight, other.name, settlement.time]),
    )
  })

const ofBatchIntakes = ({ stockLines }: World, unitId: string) =>
  stockLines.flatMap(({ goodsRecordId, goodsType, intakeWeight, goodsSaleRecordName, goodsReceiverTime }) =>
    goodsRecordId === unitId && intakeWeight !== undefined
      ? movement(['in', goodsType, intakeWeight, goodsSaleRecordName, goodsReceiverTime])
      : [],
  )

/** Single batteries come from consumers, who are no channel. Those on a transfer count with its weights. */
const ofSingleIntakes = (world: World, unitId: string) =>
  batteriesOf(world, unitId)
    .filter(battery => !battery.toId)
    .map(it => movement(['in', it.goodsType, kilosInTonnes(it.goodsWeight), '', it.goodsReceiverTime]))

/** What the provider's books hold from before the sample orders. */
function carriedOver(unitId: string) {
  if (unitId !== companies.provider) return []
  return [
    movement(['in', types.below80, 11.4, '江岸区宏顺汽车维修店', monthsAgo(4, 21)], true),
    movement(['in', types.above80, 28.75, '青山区平安道路救援', monthsAgo(4, 9)]),
    movement(['addition', types.eBike, 1.2, '', monthsAgo(5, 1)]),
  ]
}

/** The newest first. */
export const movementsOf = (world: World, unitId: string) =>
  [
    ...[ofOrders, ofTransfers, ofBatchIntakes, ofSingleIntakes].flatMap(of => of(world, unitId)),
    ...carriedOver(unitId),
  ].sort((one, other) => other.invArrivalDate.localeCompare(one.invArrivalDate))
