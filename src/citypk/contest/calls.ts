import type { Change } from '@/common/records/action'
import { changedRecord } from '@/common/records/recordChange'
import { callOrderServer, type Fields } from '@/common/requests/backend'
import { sameCode } from '@/common/values/codes'
import { dateText } from '@/common/values/dates'
import { needed } from '@/common/requests/failure'
import { unlessRefused } from '@/common/requests/quietly'
import { accepted, anyDataOf, dataOf, listIn, messageOf, payloadOf, Refusal } from '@/common/requests/reply'
import { cloudAccount } from '@/common/session/current'
import { wholesaleId } from '@/common/session/roles'
import type { Standing, Statistics } from './records'
import { daysBefore, rangeOf, tierOf, type ContestDay, type ContestTier, type Figure } from './rules'

const call = <Data>(optCode: string, fields?: Fields) => callOrderServer<Data>('dealer.frame.dealer', optCode, fields)

const providerId = () => cloudAccount().d_id ?? ''

const askWeek = (time: number) => call<Figure>('queryDayWeek', { day: dateText(time) })

/** The number of the contest's week; 0 also when the server won't tell. */
export const readWeek = async (time: number) =>
  Number(await unlessRefused(askWeek(time).then(reply => dataOf(reply)))) || 0

/** The dates of the notice, of three heats, of the knock-out stage and of the final. */
export async function readPeriods() {
  const periods = dataOf(await call<string>('queryPKday'))
  return periods === undefined ? undefined : String(periods).split(';')
}

export async function readStanding(day: ContestDay, today: number): Promise<Standing> {
  const { add_day, time_type } = rangeOf(day, today)
  const fields = { weekNum: day.week, id: providerId(), add_day, time_type }
  return dataOf(await call<Standing>('queryDealerPM', fields)) ?? {}
}

/** Asks to be moved up from the tier that is shown to the next one. */
export const challengeTier = (tier: ContestTier, day: ContestDay, today: number): Change => ({
  record: changedRecord({
    name: `contest tier ${providerId()}`,
    entered: 'nothing',
    async read() {
      const { dLj, dLjAudit } = (await readStanding(day, today)).dealerDto || {}
      return { dLj: tierOf(dLj), dLjAudit: Number(dLjAudit) || 0 }
    },
    shown: { dLj: tier, dLjAudit: 0 },
    isDone: now => now.dLjAudit === 1,
  }),
  send: () => call('upDealerLj', { id: needed(providerId(), '没有服务商账号') }),
})

export const readStatistics = async (opened: number) =>
  anyDataOf(await call<Statistics>('queryStatisticsPM', { day: dateText(opened - 24 * 3_600_000), id: providerId() }))

export interface Eligibility {
  /** The points balance. */
  jf?: Figure
  /** 1: its city is among the first three of its tier. */
  is_jh?: Figure
  /** 1: may answer in the open hall now. */
  is_answer?: Figure
}

export const readQuizWeek = async (time: number) => Number(anyDataOf(await askWeek(time))) || 0

export const readEligibility = async (time: number) =>
  anyDataOf(
    await call<Eligibility>('queryDealerXX', { did: providerId(), wid: wholesaleId(), day: daysBefore(time, 7) }),
  )

export interface QuizQuestion {
  q_data?: string
  /** "A:…;B:…" */
  q_select?: string
  /** The letter of the right option. */
  q_answer?: string
}

export async function readQuestions(limit: string, ruleId?: string) {
  const reply = await call<QuizQuestion[]>('queryQuestionLibrary', {
    limit,
    id: providerId(),
    wid: wholesaleId(),
    ...(ruleId && { ruleId }),
  })
  const questions = payloadOf(reply)
  // It explains under any code why there are none.
  if (!Array.isArray(questions) && (!accepted(reply) || messageOf(reply))) throw new Refusal(reply)
  return listIn(questions)
}

export const awardPoints = (ruleId: string, time: number): Change => ({
  record: changedRecord({
    name: `quiz ${wholesaleId()} ${ruleId}`,
    entered: 'nothing',
    async read() {
      const now = await readEligibility(time)
      return now && { mayAnswer: sameCode(now.is_answer, 1), points: Number(now.jf) || 0 }
    },
    // An award adds points and ends the answering. Its end alone is none: the hall may just have shut.
    isSame: (now, before) => now.mayAnswer || now.points <= before.points,
    isDone: () => true,
  }),
  send: () => call('addQuestionJF', { did: needed(wholesaleId(), '没有积分账号'), ruleId }),
})
