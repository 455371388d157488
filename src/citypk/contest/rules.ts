import { sameCode } from '@/common/values/codes'
import { dateText } from '@/common/values/dates'
import { exact } from '@/common/values/numbers'
import type { Maybe } from '@/common/requests/reply'

/** Backends send figures as numbers and as texts. */
export type Figure = Maybe<number | string>

/** The steps of the contest, numbered as on its stage bar: tier notice, weekly heats, knock-out stage, final. */
export type ContestStage = 1 | 2 | 3 | 4
/** 0 for none. */
export type ContestTier = 0 | 1 | 2 | 3

export interface ContestDay {
  /** 0 before the contest. */
  week: number
  /** As `Date` counts: 1 is Monday. */
  weekday: number
}

export const isMonday = ({ weekday }: ContestDay) => weekday === 1

/** @param isOut the provider is known not to be in the final: it keeps the knock-out stage */
export function stageOf(day: ContestDay, isOut = false): ContestStage {
  const { week } = day
  if (week > 5) return isOut || (week === 6 && isMonday(day)) ? 3 : 4
  return week < 2 || (week === 2 && isMonday(day)) ? 1 : 2
}

/** "YYYY-MM-DD", so many days before a moment. */
function dayBefore(time: number, days: number) {
  const date = new Date(time)
  date.setDate(date.getDate() - days)
  return dateText(date)
}

export const daysBefore = (time: number, days: number) => `${dayBefore(time, days)} - ${dayBefore(time, 1)}`

/** The days whose figures count: on Mondays those of the period that has just ended, otherwise yesterday. */
export function rangeOf(day: ContestDay, today: number) {
  const { week } = day
  if (!isMonday(day) || week < 2) return { add_day: dayBefore(today, 1), time_type: 1 }
  return { add_day: daysBefore(today, week === 6 || week === 10 ? 28 : 7), time_type: 2 }
}

export const tierOf = (value: Figure) =>
  (([1, 2, 3] as const).find(tier => sameCode(value, tier)) ?? 0) satisfies ContestTier

/** "--" stands for a figure that is missing or 0. */
export const figureText = (value: Figure) => (exact(value).eq(0) ? '--' : String(value))

/** A ratio in percent, not rounded. */
export const shareText = (ratio: Figure) => figureText(exact(ratio).times(100).toString()) + '%'

const wonPoints = ['5000积分', '4000积分', '3000积分']
const wonCards = ['1000油卡', '800油卡', '500油卡']
/** Of the final. Each tier begins one further on. */
const wonInFinal = ['五菱mini', '笔记本电脑', '电动车', '1000油卡', '800油卡']

/** What a provider has reached in a period that is over. Without a rank it has won nothing. */
export function resultText(stage: ContestStage, rank: number, tier: ContestTier, hasHonour: boolean) {
  const prizes = stage === 2 ? wonPoints : stage === 3 ? wonCards : tier ? wonInFinal.slice(tier - 1) : []
  const prize = rank <= 3 ? prizes[rank - 1] : undefined
  if (prize) return `恭喜获奖了，奖励${prize}`
  if (stage === 2) return '很遗憾上周未获得奖励，本周还有机会哦！'
  if (stage === 3 && rank > 3 && rank <= 15) return '恭喜你已出圈（前15名），可参加总决赛！'
  if (rank > 3 && hasHonour)
    return '恭喜高峰时段时效在90分钟内的订单数量和普通时段40分钟内的时效订单数量占比达到90%，获得荣誉奖'
  return stage === 3 ? '很遗憾未出圈，敬请关注后续活动！' : '很遗憾未获得奖励！'
}
