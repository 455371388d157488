import { sameCode } from '@/common/values/codes'
import { dateText, serverTime } from '@/common/values/dates'
import { salesText } from '../customers/texts'

/** A store visit in a list. */
export interface StoreVisitRow {
  visitId: string
  dealerName: string
  visitDate: string
  /** A key of `visitStates`. */
  visitStatus: string
  visitRemark: string
  orderNum: number
  /** From when to when, and for how long. */
  period: string
  duration: string
}

export const visitStates: Record<string, string | undefined> = { 1: '拜访中', 2: '已拜访' }

const day = 86_400_000

function durationText(time: number) {
  if (!(time >= 0)) return '--'
  const minutes = Math.floor(time / 60000)
  const [days, hours] = [Math.floor(minutes / 1440), Math.floor(minutes / 60) % 24]
  return `${days ? `${days}天` : ''}${days || hours ? `${hours}时` : ''}${minutes % 60}分`
}

/** An open visit lasts until now. */
export function visitTimes(visitStatus: unknown, signIn: string, signOut: string, now = Date.now()) {
  const finished = sameCode(visitStatus, 2)
  if (!signIn || (finished && !signOut)) return { period: '--', duration: '--' }
  const span = (finished ? serverTime(signOut) : now) - serverTime(signIn)
  const clock = (time: string) => dateText(time, span > day ? 'MM-DD HH:mm' : 'HH:mm')
  return { period: `${clock(signIn)}-${finished ? clock(signOut) : ''}`, duration: durationText(span) }
}

/** Reads a row of "visit/queryVisitList", which spells its fields in two ways. */
export function visitRow(row: Record<string, unknown>): StoreVisitRow {
  const text = (name: string, older = name) => salesText(row[name]) || salesText(row[older])
  const visitStatus = text('visitStatus', 'visit_status')
  return {
    visitId: text('visitId', 'visit_id'),
    dealerName: text('dealerName', 'dealer_name'),
    visitDate: text('visitDate', 'visit_date'),
    visitStatus,
    visitRemark: text('visitRemark', 'visit_remark'),
    orderNum: Number(row.orderNum) || 0,
    ...visitTimes(visitStatus, text('visitSignInTime'), text('visitSignOutTime')),
  }
}

/** The unpaged list brings its own times, the duration in minutes. */
export function timedRow(row: Record<string, unknown>): StoreVisitRow {
  const minutes = salesText(row.timedate)
  return { ...visitRow(row), period: salesText(row.timetxt) || '--', duration: minutes ? `${minutes}分钟` : '--' }
}
