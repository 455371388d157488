import { isOneOf } from '@/common/values/codes'
import { dateText } from '@/common/values/dates'
import { exact, type Amount } from '@/common/values/numbers'
import type { Tone } from '@/common/values/tones'

/** What a dealer gets or pays for one cycle of deliveries. */
export interface AssessmentBill {
  id: string | number
  cycle?: string | number
  /** The cycle as it is shown. */
  cycleStr?: string
  settlementState?: number | string
  checkAmount?: Amount
  /** The dealer against whom the amount is booked. */
  strikeDealerName?: string
  ncCode?: string
  createTime?: { time?: number | string } | null
}

/** Counts of orders, ratios in per cent, and amounts whose sign tells a reward from a penalty. */
export type AssessmentReport = Record<string, Amount> & { cityLevel?: number | string; remark?: string | null }

type AssessmentState = 0 | 1 | 2 | 3
/** Nobody waits for the dealer in any of them. */
const states: Record<AssessmentState, { state: string; tone: Tone }> = {
  0: { state: '未生成账单', tone: 'closed' },
  1: { state: '待结算', tone: 'under-way' },
  2: { state: '已结算', tone: 'done' },
  3: { state: '未生成账单', tone: 'closed' },
}
/** For `StateText`. */
export const assessmentState = (state: unknown) => states[state as AssessmentState]

/** The amount once the bill is made: what it is, and how it reads. */
export function assessedAmount(state: unknown, amount: Amount, sign = '') {
  const isMade = !isOneOf(state, 0, 3)
  return { amount: isMade ? amount : 0, text: isMade ? `${sign}${amount ?? ''}` : '--' }
}

/** The dealer's place in the ranking. */
type AssessmentTier = 1 | 2 | 3 | 4
const tiers: Record<AssessmentTier, string> = { 1: '前三十名', 2: '30-100名', 3: '100名以后', 4: '偏远地区' }
export const assessmentTier = (cityLevel: unknown) => tiers[cityLevel as AssessmentTier] ?? ''

/** A bill that doesn't say when it was made shows today's date. */
export const madeOn = ({ createTime }: AssessmentBill) => dateText(Number(createTime?.time) || Date.now())

const isNone = (figure: Amount) => exact(figure).eq(0)

const gainWord = (amount: Amount) => (exact(amount).lt(0) ? '罚款' : '奖励')

/** @param tested the amount whose sign decides the word */
const reward = (amount: Amount, tested = amount) => ({
  result: `${gainWord(tested)}${isNone(amount) ? '--' : amount}元；`,
  gain: isNone(amount) ? 0 : gainWord(tested) === '罚款' ? -1 : 1,
})

interface ReportLine {
  text: string
  result?: string
  /** Its sign. */
  gain?: number
}

/** What was rewarded and punished, line by line. */
export function reportCards(report: AssessmentReport): { title: string; lines: ReportLine[] }[] {
  const of = (name: string) => (isNone(report[name]) ? 0 : report[name])
  return [
    {
      title: '网单考核奖罚明细',
      lines: [
        {
          text: `30分钟内完成安装，共${of('bxsCount')}单，30-60分钟内完成安装，共${of('yxsCount')}单，`,
          ...reward(report.checkAzAmount, report.azjlAmount),
        },
        { text: `及时确认收货率为${of('qushRatio')}%，`, ...reward(report.checkQushAmount) },
        { text: `退单率为${of('tdRatio')}%，`, ...reward(report.checkTdAmount) },
        { text: `订单当天完结率为${of('ddwjRatio')}%，`, ...reward(report.checkDdwjAmount) },
        { text: `十分钟联系客户占比${of('jslxRatio')}%，`, ...reward(report.checkJslxAmount) },
        { text: `72小时不安装订单占比${of('csRatio')}%；` },
        { text: `拒单率${of('refuseRatio')}%；` },
      ],
    },
    {
      title: 'KA订单考核奖罚明细',
      lines: [
        {
          text: `30分钟内送达，共${of('kaBxsCount')}单，2小后送达，共${of('ka2xsCount')}单，`,
          ...reward(report.kaCheckAzAmount),
        },
        { text: `退单率为${of('kaTdRatio')}%，`, ...reward(report.kaCheckTdAmount) },
        { text: `3分钟联系客户占比${of('kaJslxRatio')}%，`, ...reward(report.kaCheckJslxAmount) },
        {
          text: `10分钟内上传图片${of('kaSfzscCount')}单，30分钟以上上传图片${of('kaCssfzscCount')}单，`,
          ...reward(report.kaCheckJsscAmount),
        },
      ],
    },
  ]
}
