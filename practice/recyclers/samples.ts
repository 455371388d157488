/*
 * Fills the world with recycler orders by sending them through the same functions as real
 * submissions, so they meet the same checks. Terminals, units and authorisations must be in place
 * beforehand. The sequence of the `place` calls decides the ids, which have to agree with
 * `sampleRecyclerOrders`.
 */
import { sum } from '@/common/values/numbers'
import { types } from '../oldBatteries/catalogue'
import type { World } from '../practice'
import { drop, pass, pay, placeOrder } from './orders'
import { payingFactories, sampleAuthorisations } from './parties'
import { sampleTerminals } from './terminals'

/** Orders of the account `recycler`, but for `ofOther`. Eight older, completed ones come before them. */
export const sampleRecyclerOrders = {
  paid: '970009',
  cancelled: '970010',
  refused: '970011',
  toPay: '970012',
  ofOther: '970013',
  selfPaid: '970014',
  toReview: '970015',
}

type Line = [batteryType: string, calcType: string, price: string, count: string, actualPrice: string]

const hour = 3_600_000
/**
 * The last figure is price times count: 8350 × 0.5 = 4175.
 */
const byWeight: Line = [types.above80, 'ZL', '8350', '0.5', '4175']
const byPiece: Line = [types.eBike, 'ZS', '62.5', '20', '1250']

export function addSampleOrders(world: World) {
  world.recyclerOrders = new Map()
  // What the samples hold is already taken off the credit that the recyclers start with.
  for (const authorisation of world.authorisations.values()) authorisation.credit = 1e7

  function place(daysAgo: number, dgId: string, lines: Line[], otherPrice: string) {
    const terminal = world.recycleTerminals.find(one => one.dgId === dgId)!
    // Three hours back even for day 0, so that the follow-up one hour later still lies in the
    // past.
    const time = Date.now() - (daysAgo * 24 + 3) * hour
    const goodsList = lines.map(([batteryType, calcType, price, count, actualPrice]) => ({
      batteryType,
      calcType,
      price,
      count,
      actualPrice,
    }))
    // Without a factory part the order goes in as pay type 2 and names no factory.
    const isOwn = otherPrice === '0'
    const placed = placeOrder(
      world,
      {
        batteryUserId: terminal.dgBatteryUserId,
        dgId,
        supplierType: String(terminal.supplierType),
        payType: isOwn ? '2' : '1',
        totalPrice: sum(...goodsList.map(line => line.actualPrice)).toString(),
        otherPrice,
        factoryId: isOwn ? '' : payingFactories(world)[dgId === sampleTerminals.ofOther ? 1 : 0].userId,
        goodsList: JSON.stringify(goodsList),
      },
      time,
    )
    // A refusal comes back as text; throwing shows at once that a sample no longer meets the
    // checks.
    if (typeof placed === 'string') throw new Error(`a sample order was refused: ${placed}`)
    // The pair fits the parameters of `pass` and `pay`, so it can be spread into them.
    return [placed, time + hour] as const
  }

  const { own, outlet, ofOther } = sampleTerminals
  // Weeks 9 down to 2 make eight orders, 63 to 14 days old, which take the ids before 970009.
  for (let week = 9; week > 1; week--) pay(...place(week * 7, week % 2 ? own : outlet, [byWeight], '4175'))
  pay(...place(9, outlet, [byWeight, byPiece], '5000'))
  const [cancelled, cancelledAt] = place(6, own, [byPiece], '1250')
  drop(world, cancelled, -1, '数量录入有误，重新下单', cancelledAt)
  const [refused, refusedAt] = place(5, own, [[types.above80, 'ZL', '9800', '0.5', '4900']], '4900')
  drop(world, refused, -2, '单价高于当日指导价，请核实后重新提交', refusedAt)
  pass(...place(3, outlet, [byWeight], '4175'))
  // 8765.43 × 146.258 is 1282014.26 after rounding; the factory pays 1200000 and the recycler
  // 82014.26.
  place(2, ofOther, [[types.above80, 'ZL', '8765.43', '146.258', '1282014.26']], '1200000')
  place(1, outlet, [byPiece], '0')
  const byHours: Line = [types.below80, 'AH', '2.1', '180', '378']
  const byPlates: Line = [types.motorcycle, 'JBS', '4.5', '45', '202.5']
  // The lines add up to 4175 + 378 + 202.5 + 1250 = 6005.5, of which 1005.5 is left to the
  // recycler.
  place(0, own, [byWeight, byHours, byPlates, byPiece], '5000')

  // Has to come last: the orders above need the raised credit, and `drop` pays back into the old
  // map.
  world.authorisations = sampleAuthorisations()
}
