import { timeText, type World } from '../practice'
import { idsOf } from '../users'
import type { PointsShopGoods } from './goods'
import { nextOrderId } from './orders'

/** The master record of whoever draws with this points account. */
export const playerOf = ({ users }: World, workerId: string) =>
  [...users.values()].find(({ record: { userId, userType } }) =>
    userType === 'YG' ? userId === workerId : idsOf(userId).points === workerId,
  )?.record

/** A prize that waits for its address. Gives the order's id. */
export function addPrizeOrder(world: World, owner: string, goods: PointsShopGoods) {
  const orderId = nextOrderId(world)
  world.pointsOrders.unshift({
    ...{ orderId, owner, goods },
    platform: 'DRAW',
    state: 15,
    count: 1,
    freight: 0,
    message: '',
    started: timeText(),
  })
  return orderId
}
