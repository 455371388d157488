import type { Change } from '@/common/records/action'
import { requests, type Fields } from '@/common/requests/backend'
import { sameCode } from '@/common/values/codes'
import { dateText } from '@/common/values/dates'
import { dataOf, pageOf, rowsOf } from '@/common/requests/reply'
import type { AttendanceException, AttendanceMonth, AttendanceUser, ClockRecord } from './records'

/** Nobody has an empty id, and without one the backend lists everybody. */
export async function readAttendanceUser(userId: string): Promise<AttendanceUser | undefined> {
  if (!userId) return undefined
  return rowsOf(await requests.doPost3<AttendanceUser[]>('attendanceService/queryAttenUserList', { userId }))[0]
}

export const readAttendanceUsers = async (userNameOrCompanyName: string, page: number, limit: number) =>
  pageOf(
    await requests.doPost3<AttendanceUser[]>('attendanceService/queryAttenUserList', {
      page,
      limit,
      userNameOrCompanyName,
      userType: 'RS',
    }),
  )

export const readClockIns = async (userId: string, date: string) =>
  rowsOf(await requests.doPost3<ClockRecord[]>('attendanceService/selectClockInDate', { userId, date }))

/** @param month "YYYY-MM" */
export const readClockInMonth = async (userId: string, month: string) =>
  dataOf(await requests.doPost3<AttendanceMonth>('attendanceService/selectClockInMonth', { userId, month }))

export const sendClockIn = (fields: Fields) =>
  requests.doPost3<Pick<ClockRecord, 'type'>>('attendanceService/clockIn', fields)

/** The exception of which the user has to be reminded today; its month is its own. */
export const readLatestException = async (userId: string) =>
  dataOf(
    await requests.doPost3<AttendanceException>('attendanceService/getExistsAttenExceptionDetail', {
      stasticsMonthInfo: dateText(Date.now()),
      userId,
    }),
  )

export const readMonthException = async (userId: string, month: string) =>
  dataOf(
    await requests.doPost3<AttendanceException>('attendanceService/getStasticsMonthExistsAttenExceptionDetail', {
      stasticsMonthInfo: month,
      userId,
    }),
  )

/** @param descId the photo of the explanation, a file of the order server */
export const explainException = (userId: string, month: string, recordId: unknown, descId: string): Change => ({
  key: ['explain exception', recordId, descId],
  send: () => requests.doPost3('attendanceService/saveExceptionDesc', { recordId, descId }),
  isDone: async () => sameCode((await readMonthException(userId, month))?.exceptionDesc, descId),
})

export const registerFace = (userId: string, picId: string): Change => ({
  key: ['register face', userId, picId],
  send: () => requests.doPost3('attendanceService/uploadFaceBody', { userId, picId }),
  isDone: async () => sameCode((await readAttendanceUser(userId))?.picId, picId),
})
