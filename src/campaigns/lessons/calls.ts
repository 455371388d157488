/*
 * Fetches lessons from the sales backend and unwraps its replies. One page request brings the
 * lessons together with the categories of both levels, so the list and its filters are fed by the
 * same answer. A single lesson is fetched apart, by its id.
 */
import { callSales } from '@/common/requests/backend'
import { dataOf, listIn, type Maybe } from '@/common/requests/reply'
import { reader } from '@/sfa/messages/reader'

type Code = string | number

export interface LessonCategory {
  classTypeId: Code
  classTypeName: string
  /** Addresses, of the first level only. */
  iconUrl?: string
  iconUrlChecked?: string
}

export interface LessonSummary {
  infoId: Code
  /** 2 for a video lesson. */
  classModel?: Maybe<Code>
  infoTitle?: string
  infoAbstract?: string
  /** A file of the order server. */
  infoHomePageImg?: Maybe<Code>
  addTime?: string
}

export interface LessonVideo {
  classVideoName?: string
  classVideoUrl?: string
}

interface Lesson {
  vlmCustomizeInfo?: Maybe<{ infoTitle?: string; infoAbstract?: string; infoDetail?: Maybe<string> }>
  list?: Maybe<LessonVideo[]>
}

export interface LessonQuestion {
  infoContent: string
  classTypId: Code
  classTypId2: Code
}

interface LessonPage {
  levelOneList?: Maybe<LessonCategory[]>
  levelTwoList?: Maybe<LessonCategory[]>
  list?: Maybe<LessonSummary[]>
  total?: Maybe<Code>
}

/**
 * The reader's identity is awaited first, since every request carries it. Lists that the reply
 * leaves out go through `listIn`, while `total` is handed on as it came: a number, a string or
 * nothing.
 */
export async function readLessons(question: LessonQuestion, page: number, limit: number) {
  const { userType, userRecordNo } = await reader()
  const fields = { userType, userRecordNo, ...question, page, limit }
  const body = dataOf(await callSales<LessonPage>('vlmCustomizeInfoClassApp/getList', fields, 'GET'))
  return {
    levelOneList: listIn(body?.levelOneList),
    levelTwoList: listIn(body?.levelTwoList),
    rows: listIn(body?.list),
    total: body?.total,
  }
}

/**
 * Without an id no request is sent and the result is undefined, so callers must cope with a
 * missing lesson.
 */
export async function readLesson(infoId: string | undefined) {
  if (!infoId) return undefined
  return dataOf(await callSales<Lesson>('vlmCustomizeInfoClassApp/getDetail', { infoId }, 'GET'))
}
