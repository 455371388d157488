import type { Change } from '@/common/records/action'
import { changedRecord, setsOnly } from '@/common/records/recordChange'
import { patient, requests, type Fields } from '@/common/requests/backend'
import { needed } from '@/common/requests/failure'
import { sameCode } from '@/common/values/codes'
import { dateText } from '@/common/values/dates'
import { dataOf, pageOf, rowsOf } from '@/common/requests/reply'
import {
  isExplained,
  noAttendance,
  type AttendanceException,
  type AttendanceMonth,
  type AttendanceUser,
  type ClockRecord,
} from './records'

/** Asks about one person: without an id the backend answers with everybody's records. */
const ask = async <Data>(operation: string, userId: string, fields: Fields = {}) =>
  requests.recycling<Data>(
    `attendanceService/${operation}`,
    { userId: needed(userId, noAttendance), ...fields },
    patient,
  )

export const readAttendanceUser = async (userId: string): Promise<AttendanceUser | undefined> =>
  rowsOf(await ask<AttendanceUser[]>('queryAttenUserList', userId))[0]

export const readAttendanceUsers = async (userNameOrCompanyName: string, page: number, limit: number) =>
  pageOf(
    await requests.recycling<AttendanceUser[]>(
      'attendanceService/queryAttenUserList',
      {
        page,
        limit,
        userNameOrCompanyName,
        userType: 'RS',
      },
      patient,
    ),
  )

export const readClockIns = async (userId: string, date: string) =>
  rowsOf(await ask<ClockRecord[]>('selectClockInDate', userId, { date }))

/** @param month "YYYY-MM" */
export const readClockInMonth = async (userId: string, month: string) =>
  dataOf(await ask<AttendanceMonth>('selectClockInMonth', userId, { month }))

export const sendClockIn = (userId: string, fields: Fields) => ask<Pick<ClockRecord, 'type'>>('clockIn', userId, fields)

/** The exception of which the user has to be reminded today; its month is its own. */
export const readLatestException = async (userId: string) =>
  dataOf(
    await ask<AttendanceException>('getExistsAttenExceptionDetail', userId, {
      stasticsMonthInfo: dateText(Date.now()),
    }),
  )

export const readMonthException = async (userId: string, month: string) =>
  dataOf(
    await ask<AttendanceException>('getStasticsMonthExistsAttenExceptionDetail', userId, { stasticsMonthInfo: month }),
  )

/** @param photoId the photo of the explanation, a file of the order server */
export const explainException = (userId: string, month: string, recordId: unknown, photoId: string): Change => ({
  record: changedRecord({
    name: `attendance exception ${recordId}`,
    entered: 'nothing',
    async read() {
      const exception = await readMonthException(userId, month)
      return exception && { photo: isExplained(exception) ? exception.exceptionDesc : '' }
    },
    shown: { photo: '' },
    isDone: now => sameCode(now.photo, photoId),
  }),
  send: () => requests.recycling('attendanceService/saveExceptionDesc', { recordId, descId: photoId }, patient),
})

export const registerFace = (userId: string, photoId: string): Change => ({
  record: setsOnly(`face of ${userId}`, { photoId }),
  send: () => ask('uploadFaceBody', userId, { picId: photoId }),
})
