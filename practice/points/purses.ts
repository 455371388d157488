import { daysAgo, timeText, type World } from '../practice'
import { idsOf } from '../users'

interface Entry {
  text: string
  points: number
  time: string
}

declare module '../practice' {
  interface World {
    /** What each points account earned and spent, the newest first. */
    purses: Map<string, Entry[]>
  }
}

const first: [days: number, text: string, points: number][] = [
  [0, '质保卡录入：Karsto启停蓄电池 AGM60-L2', 120],
  [1, '积分抽奖', -50],
  [6, '年度销售目标达成奖励', 1286000],
  [33, '兑换：车载充气泵（便携款）× 2', -3600],
  [80, '新会员注册', 500],
]

/** A member's id in the points shop, or an employee's own. */
const hasPurse = ({ users }: World, id: string) =>
  [...users.values()].some(({ record: { userId, userType } }) =>
    userType === 'YG' ? userId === id : idsOf(userId).points === id,
  )

/** The entries of an account; none where nobody has that id. Every account begins with the same. */
export function purseOf(world: World, id: string) {
  world.purses ??= new Map()
  const found = world.purses.get(id)
  if (found || !hasPurse(world, id)) return found ?? []
  const entries = first.map(([days, text, points]) => ({ text, points, time: daysAgo(days) }))
  world.purses.set(id, entries)
  return entries
}

export const balanceOf = (world: World, id: string) =>
  purseOf(world, id).reduce((total, { points }) => total + points, 0)

/** Adds or takes points; what the account does not have cannot be taken. */
export function book(world: World, id: string, text: string, points: number) {
  const entries = purseOf(world, id)
  if (points < 0 && balanceOf(world, id) < -points) return false
  entries.unshift({ text, points, time: timeText() })
  return true
}
