/*
 * Serves one fixed history of points as a log and as totals, and tells whether a member id belongs
 * to a user. Times are counted back from the moment of the call.
 */
import { timeText, type World } from '../practice'
import { idsOf } from '../users'

const day = 86_400_000

const entries: [days: number, text: string, points: number][] = [
  [0, '质保卡录入：Karsto启停蓄电池 AGM60-L2', 120],
  [1, '积分抽奖', -50],
  [6, '年度销售目标达成奖励', 1286000],
  [33, '兑换：车载充气泵（便携款）× 2', -3600],
  [80, '新会员注册', 500],
]

/** The points of a member, the newest first. */
export const pointsLog = () =>
  entries.map(([days, d_operate_info, d_operate_value]) => ({
    d_operate_info,
    d_operate_time: timeText(Date.now() - days * day),
    d_operate_value,
  }))

/**
 * ZJF adds up gains only, dWalletIntegral subtracts what was spent: 1286620 and 1282970 with these
 * entries.
 */
export function pointsTotals() {
  const points = entries.map(([, , value]) => value)
  const sum = (values: number[]) => values.reduce((total, value) => total + value, 0)
  return { ZJF: sum(points.filter(value => value > 0)), dWalletIntegral: sum(points) }
}

export const hasWallet = ({ users }: World, memberId: string) =>
  [...users.keys()].some(userId => idsOf(userId).points === memberId)
