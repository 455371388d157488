import type { Change } from '@/common/records/action'
import { callOrderServer, type Fields } from '@/common/requests/backend'
import { sameCode } from '@/common/values/codes'
import { dateText } from '@/common/values/dates'
import { needed } from '@/common/requests/failure'
import { unlessRefused } from '@/common/requests/quietly'
import { accepted, anyDataOf, dataOf, listIn, messageOf, payloadOf, Refusal } from '@/common/requests/reply'
import { cloudAccount } from '@/common/session/current'
import { wholesaleId } from '@/common/session/roles'
import type { Standing, Statistics } from './records'
import { daysBefore, rangeOf, type ContestDay, type Figure } from './rules'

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

/** Asks to be moved up by one tier. */
export const challengeTier = (day: ContestDay, today: number): Change => ({
  key: ['upDealerLj', providerId()],
  send: () => call('upDealerLj', { id: needed(providerId(), '没有服务商账号') }),
  isDone: async () => sameCode(((await readStanding(day, today)).dealerDto || {}).dLjAudit, 1),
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

/** Leaves nothing to look up. The server awards an attempt once. */
export const awardPoints = (ruleId: string): Change<unknown> => ({
  send: () => call('addQuestionJF', { did: wholesaleId(), ruleId }),
  maybeDone: '网络异常，积分可能已发放，请再次点击“完成答题”确认',
})
