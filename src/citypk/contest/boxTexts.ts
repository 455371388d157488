import { isSet, sameCode } from '@/common/values/codes'
import type { ProviderFigures, TierRecord } from './records'
import {
  figureText,
  isMonday,
  resultText,
  shareText,
  tierOf,
  type ContestDay,
  type Figure,
  type ContestStage,
  type ContestTier,
} from './rules'

export const tierText = (value: Figure) => (tierOf(value) ? `第${tierOf(value)}量级` : '未上榜')

/** Orders a month, by tier. */
export const monthlyOrders = [
  '月均服务C端网单10单以下',
  '月均服务C端网单200单以上',
  '月均服务C端网单50单-200单',
  '月均服务C端网单10单-50单',
] as const

/** What is asked before a provider challenges the next tier up. */
export const challengeTexts: Record<ContestTier, string> = {
  0: '现在未上榜，已发起第三量级挑战，挑战成功后，有机会获得电动车奖励',
  1: '',
  2: '现在第二量级，已发起第一量级挑战，挑战成功后，有机会获得五菱mini奖励',
  3: '现在第三量级，已发起第二量级挑战，挑战成功后，有机会获得笔记本奖励',
}

/** During the notice: what the tier promises, and how the challenge of the next one stands. */
export function noticeLines({ dLj, dLjAudit }: TierRecord) {
  const tier = tierOf(dLj)
  const state = Number(dLjAudit) || 0
  const more = state === 2 ? '！' : '，挑战更高量级有望冲刺五菱Mini大奖！'
  const promise = {
    0: '挑战更高量级有望冲刺五菱Mini大奖！',
    1: '您已在最高量级，有望获得五菱Mini大奖！',
    2: `当前量级有机会赢得笔记本电脑一台${more}`,
    3: `当前量级有机会赢得电动车一辆${more}`,
  }[tier]
  const answers = [
    '点击“量级挑战”按钮冲刺吧！！',
    '您已发起挑战，请等待审核结果',
    '恭喜您升级挑战成功',
    '很抱歉，您的单量未达标，无法升级',
  ]
  const answer = tier === 1 && state !== 2 ? undefined : answers[state]
  return answer ? [promise, answer] : [promise]
}

/** The orders that a rank counts, with their average. */
export function servedText(stage: ContestStage, day: ContestDay, figures: ProviderFigures) {
  let [served, average] = ['昨日服务完成', '日均时效']
  if (isMonday(day)) [served, average] = ['上周共服务完成', '周均时效']
  if (stage === 3) [served, average] = ['出圈赛共服务完成', '平均时效']
  if (stage === 4 && isMonday(day) && day.week === 10) [served, average] = ['总决赛服务完成', '平均时效']
  if (stage === 3 && !isMonday(day)) return ''
  return `${served}${figureText(figures.order_count)}单，${average}${figureText(figures.order_effect_ave)}分钟`
}

/** From the heats on: the result of what is over, the shares that the honour award asks for, the gap to the next rank. */
export function standingLines(stage: ContestStage, day: ContestDay, figures: ProviderFigures, tier: ContestTier) {
  const monday = isMonday(day)
  const rank = Number(figures.effect_rank) || 0
  const isOver = monday && (stage !== 4 || day.week === 10)
  const result = isOver
    ? resultText(stage, rank, tier, sameCode(figures.is_ry, 1))
    : stage === 4 && '总决赛活动火热进行中'
  const when = stage === 2 && !monday ? '昨日' : ''
  const gap = `距离上一名时效差距${figureText(figures.effect_differ)}分钟`
  return {
    result,
    lines: [
      `${when}高峰时段90分钟时效订单量${figureText(figures.peak_order_ninety)}，占比${shareText(figures.peak_order_ninety_ratio)}`,
      `${when}普通时段40分钟时效订单量${figureText(figures.common_order_forty)}，占比${shareText(figures.common_order_forty_ratio)}`,
      ...(when ? ['占比达到总订单的90%可获得荣誉奖', `${gap}，到达前三名最高预计获得5000积分`] : []),
      ...(monday && rank !== 1 ? [gap] : []),
    ],
  }
}

/** What a city's rank gives its providers; `invites` them to the silver hall on Mondays. */
export function cityText(
  stage: ContestStage,
  day: ContestDay,
  effectRank: Figure,
): { lines: string[]; invites?: boolean } {
  const rank = isSet(effectRank) ? Number(effectRank) : Infinity
  const isAhead = rank <= 3
  const tooLow = '抱歉，您城市排名未进入前3，请继续努力！'
  if (stage === 1)
    return {
      lines: ['周赛、出圈赛期间，若您的城市量级排名前3可参加PK联动银Veyl馆答题抢积分活动，最高可获200积分！'],
    }
  if (isMonday(day) && (stage === 2 || day.week < 7))
    return isAhead
      ? { lines: ['恭喜你可参与PK联动银Veyl馆答题抢积分活动，最高可获200积分！'], invites: true }
      : { lines: [tooLow, '当前所在城市排名前三，可参加PK联动银Veyl馆答题抢积分活动，最高可获得200积分！'] }
  if (stage !== 2) return { lines: [] }
  return {
    lines: [isAhead ? '当前所在城市在前三，可参加PK联动银Veyl馆答题抢积分活动，最高可获得200积分！' : tooLow],
  }
}
