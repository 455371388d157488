import { isOneOf, isSet, sameCode } from '@/common/values/codes'
import { sessionUser } from '@/common/session/current'
import type { SessionUser } from '@/common/session/records'

/** Somebody who takes part in attendance. */
export interface AttendanceUser {
  userId?: string
  userName?: string
  /** The job title. */
  position?: string
  /** The managed area: the names of provinces and cities as one text. */
  managerAreaStr?: string
  /** The registered face photo, a file of the order server. */
  picId?: string | number
}

/** 1 inside the managed area, 2 outside it; one at a visit may have another or none. */
export type ClockType = string | number

/** One clock-in of a day. */
export interface ClockRecord {
  type?: ClockType
  addr?: string
}

export const isInside = ({ type }: ClockRecord) => sameCode(type, 1)
export const isOutside = ({ type }: ClockRecord) => sameCode(type, 2)

/** A month in which somebody has missed too many days. */
export interface AttendanceException {
  id?: string | number
  /** As the backend writes it. */
  exceptionMonth?: string
  /** The photo that explains it, a file of the order server. */
  exceptionDesc?: string | number
  missDays?: string | number
  missSevenDays?: string | number
}

export const isExplained = ({ exceptionDesc }: AttendanceException) => isSet(exceptionDesc)

type Flag = string | number | boolean | null

export interface ClockDayMark {
  clock_in_date?: string
  /** Somebody clocked in, did so validly, did so outside the area. */
  sfdk?: Flag
  sfyxdk?: Flag
  sfwqdk?: Flag
  /** A holiday. */
  sfjjr?: Flag
}

export interface AttendanceMonth {
  dateList?: ClockDayMark[]
  /** The days of these three kinds. */
  dydkts?: string | number
  yxdkts?: string | number
  wqdkts?: string | number
}

export const noAttendance = '没有您的考勤信息，请联系人事维护'

/** Managers and reps have an attendance record of its own id; empty when theirs is missing. */
export function attendanceUserId(user: Partial<SessionUser> | undefined = sessionUser()) {
  const id = isOneOf(user?.userType, 'YWJL', 'BFYWY') ? user?.kqUser?.userId : user?.userId
  return String(id ?? '')
}
