import type { Change } from '@/common/records/action'
import { setsOnly } from '@/common/records/recordChange'
import { callSales, requests } from '@/common/requests/backend'
import { needed } from '@/common/requests/failure'
import { dataOf, listIn, rowsOf, type Maybe } from '@/common/requests/reply'
import { lastYear, messageReader, reader } from './reader'

type Code = string | number

export interface MessageCategory {
  msgClassify: string
  msgIconUrl?: string
  /** Of its latest message. */
  msgTitle?: string
  lastUpdateTime?: string
  /** Its unread messages. */
  totalCount?: Maybe<Code>
}

export interface MessageLogEntry {
  msgLogId: Code
  msgTitle?: string
  msgContent?: string
  addTime?: string
  msgMiniappReadFlag?: Maybe<Code>
  /** An address whose query names the record that the message is about. */
  wxJupmUrl?: Maybe<string>
}

/** A system message (`infoType` 1) or a notice of the role home (2). */
export interface Notice {
  infoId: Code
  infoTitle: string
  infoAbstract?: string
  infoReleaseTime?: string
  /** A file of the order server. */
  infoHomePageImg?: Code
  /** HTML. */
  infoDetail?: Maybe<string>
  msgMiniappReadFlag?: Maybe<Code>
}

async function readPage<Row>(path: string, fields: Record<string, unknown>) {
  const body = dataOf(await callSales<{ list?: Maybe<Row[]>; total?: Maybe<Code> }>(path, fields, 'GET'))
  return { rows: listIn(body?.list), total: body?.total }
}

export async function readCategories(keyName: string) {
  const fields = { keyName, ...(await reader()), ...lastYear() }
  const reply = await callSales<MessageCategory[]>('/vlmMessage/getVlmMessageTemplateList', fields, 'GET')
  // The number of all unread messages stands in place of a message.
  return { rows: rowsOf(reply), unread: Number(reply.nested.msg) || 0 }
}

/** A mark needs its reader: without one it could stand for everybody. */
const named = <Reader extends { userRecordNo?: string }>(who: Reader) => ({
  ...who,
  userRecordNo: needed(who.userRecordNo, '没有用户档案'),
})

export const markAllRead = (keyName: string): Change => ({
  record: setsOnly(`read messages ${keyName}`, 'nothing'),
  send: async () =>
    callSales('/vlmMessage/batchUpdateMessageReadFlag', { keyName, ...named(await reader()), ...lastYear() }),
})

export const readMessages = async (question: { infoType?: string; keyName: string }, page: number, limit: number) =>
  readPage<MessageLogEntry>('/vlmMessage/getVlmMessageNoticeLogList', {
    ...question,
    ...(await messageReader()),
    page,
    limit,
    ...lastYear(),
  })

const markRead = (id: Code, msgType: 1 | 2, who: { userRecordNo?: string }) =>
  callSales('/vlmMessage/updateMessageReadFlag', { id, msgType, userRecordNo: named(who).userRecordNo })

export const markMessageRead = async (msgLogId: Code) => markRead(msgLogId, 2, await messageReader())
export const markNoticeRead = async (infoId: Code) => markRead(infoId, 1, await reader())

async function noticeReader() {
  const { userType, userRecordNo } = await reader()
  return { userType, userRecordNo }
}

const noticePath = '/vlmMessage/getVlmCustomizeInfoList'

export const readNotices = async (infoType: 1 | 2, page: number, limit: number) =>
  readPage<Notice>(noticePath, { infoType, ...(await noticeReader()), page, limit, ...lastYear() })

/** Without an id the backend would give every notice. */
export async function readNotice(infoType: string | undefined, infoId: string | undefined) {
  if (!infoId) return undefined
  const { rows } = await readPage<Notice>(noticePath, { infoType, ...(await noticeReader()), infoId })
  return rows.length ? rows : undefined
}

/** Counts the reader of a notice. */
export const countReader = async (infoId: Code) =>
  requests.sfa('/vlmCustomizeInfoClassApp/readClass', { infoId, ...named(await noticeReader()) }, 'GET')
