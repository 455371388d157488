import type { Change } from '@/common/records/action'
import { addedRow } from '@/common/records/addedRow'
import { wholeList } from '@/common/records/wholeList'
import { callSales, type Fields } from '@/common/requests/backend'
import { sameCode } from '@/common/values/codes'
import { dataOf, listIn, type Maybe } from '@/common/requests/reply'
import { neededUserId } from '@/common/session/current'
import { dateText } from '@/common/values/dates'
import type { VisitCustomer } from '../visits/records'
import type { MeetingForm, SalesMeetingRecord } from './records'

/** This service tells the outcome by its code alone, whatever the status. */
async function callMeetings<Body = unknown>(operation: string, fields: Fields) {
  const reply = await callSales<Body>(`actMeetingSale/${operation}`, fields)
  return { ...reply, status: sameCode(reply.nested.code, 0) ? 200 : 500 }
}

export async function readMeetings(keyName: string, page: number, limit: number) {
  const body = dataOf(
    await callMeetings<{ list?: Maybe<SalesMeetingRecord[]>; total?: Maybe<number | string> }>(
      'getActMeetingRecordList',
      { userId: neededUserId(), keyName, page, limit },
    ),
  )
  return { rows: listIn(body?.list), total: body?.total }
}

export const readMeeting = async (meetingId: unknown) =>
  dataOf(await callMeetings<SalesMeetingRecord>('getActMeetingRecordInfo', { amrId: meetingId }))

export const meetingsPage = '/customerVisit/pages/YWY/marketable/marketable-list'

/** A new meeting of this customer on that day proves it; its figures and its summary are not compared. */
export const submitMeeting = ({ user_id, user_record_name = '' }: VisitCustomer, form: MeetingForm): Change => ({
  record: addedRow({
    name: `new meeting of ${user_id}`,
    listedOn: meetingsPage,
    readRows: () => wholeList((page, limit) => readMeetings(user_record_name, page, limit)),
    idOf: row => row.amrId,
    isThisOne: row => row.customerName === user_record_name && dateText(row.amrDate) === form.amrDate,
  }),
  send: async () => callMeetings('submitActMeetingRecord', { ...form, userId: neededUserId(), customerId: user_id }),
})
