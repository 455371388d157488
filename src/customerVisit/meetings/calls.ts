import type { Change } from '@/common/records/action'
import { callSales, type Fields } from '@/common/requests/backend'
import { sameCode } from '@/common/values/codes'
import { dataOf, listIn, type Maybe } from '@/common/requests/reply'
import { sessionUser } from '@/common/session/current'
import type { VisitCustomer } from '../visits/records'
import { isStoredAs } from '../weekly/stored'
import type { MeetingForm, SalesMeetingRecord } from './records'

/** This service tells the outcome by its code alone, whatever the status. */
async function callMeetings<Body = unknown>(operation: string, fields: Fields) {
  const reply = await callSales<Body>(`actMeetingSale/${operation}`, fields)
  return { ...reply, status: sameCode(reply.nested.code, 0) ? 200 : 500 }
}

const ownId = () => sessionUser()?.userId

export async function readMeetings(keyName: string, page: number, limit: number) {
  const body = dataOf(
    await callMeetings<{ list?: Maybe<SalesMeetingRecord[]>; total?: Maybe<number | string> }>(
      'getActMeetingRecordList',
      { userId: ownId(), keyName, page, limit },
    ),
  )
  return { rows: listIn(body?.list), total: body?.total }
}

export const readMeeting = async (amrId: unknown) =>
  dataOf(await callMeetings<SalesMeetingRecord>('getActMeetingRecordInfo', { amrId }))

export const submitMeeting = ({ user_id, user_record_name = '' }: VisitCustomer, form: MeetingForm): Change => ({
  key: ['meeting', user_id, form],
  send: () => callMeetings('submitActMeetingRecord', { ...form, userId: ownId(), customerId: user_id }),
  async isDone() {
    const { rows } = await readMeetings(user_record_name, 1, 9999)
    const { amrDate, amrSummarize } = form
    const alike = rows.filter(
      row => row.customerName === user_record_name && isStoredAs(row, { amrDate, amrSummarize }),
    )
    const stored = await Promise.all(alike.map(({ amrId }) => readMeeting(amrId)))
    return stored.some(meeting => isStoredAs(meeting, form))
  },
})
