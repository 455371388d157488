import { exact, sum } from '@/common/values/numbers'
import { daysAgo, type World } from '../practice'
import type { CreditLine } from './credit'
import { isIn, repaidBy } from './orders'
import { unitOf } from './units'

export type MovementKind = 'payment' | 'repayment'

/** Money that was paid from a credit line, or repaid to it. */
interface CreditMovement {
  kind: MovementKind
  creditId: string
  /** Unique among those of its line and kind. */
  number: string
  /** That of a `Payment`. */
  status: number
  amount: number
  addTime: string
  unitName: string
}

declare module '../practice' {
  interface World {
    /** Those that no out-order tells. */
    creditMovements: CreditMovement[]
  }
}

function ofOrders({ outOrders }: World, line: CreditLine, kind: MovementKind) {
  return [...outOrders.values()].flatMap((order): CreditMovement | [] => {
    const { outId: number, seller, buyer, payment } = order
    const about = { kind, creditId: line.id, number }
    if (kind === 'payment') {
      if (!payment?.creditIds.includes(line.id)) return []
      const { status, amount, addTime } = payment
      return { ...about, status, amount, addTime, unitName: (seller.platform === 'CZ' ? buyer : seller).name }
    }
    const amount = repaidBy(order)
    if (!amount || buyer.id !== line.grantorId || seller.id !== line.holderId) return []
    return { ...about, status: isIn(order, 'void') ? -1 : 3, amount, addTime: order.addTime, unitName: seller.name }
  })
}

/** The newest first. */
export const movementsOf = (world: World, line: CreditLine, kind: MovementKind) =>
  [
    ...ofOrders(world, line, kind),
    ...world.creditMovements.filter(movement => movement.creditId === line.id && movement.kind === kind),
  ].sort((one, other) => other.addTime.localeCompare(one.addTime) || Number(other.number) - Number(one.number))

/** Older movements for what the sample orders leave unexplained, so that each list adds up to its line's figures. */
export const sampleMovements = (world: World) =>
  world.creditLines.flatMap(line =>
    (['payment', 'repayment'] as const).flatMap(kind => {
      const told = ofOrders(world, line, kind).filter(({ status }) => status !== -1)
      const rest = exact(kind === 'payment' ? line.spent : line.repaid).minus(sum(...told.map(({ amount }) => amount)))
      const count = rest.gt(10000) ? 10 : rest.gt(0) ? 2 : 0
      return Array.from({ length: count }, (_, at): CreditMovement => ({
        kind,
        creditId: line.id,
        number: String(900099 - at),
        status: 3,
        amount: rest.div(count).toNumber(),
        addTime: daysAgo(45 + at * 9),
        unitName: unitOf(world, line.holderId)?.name ?? '',
      }))
    }),
  )
