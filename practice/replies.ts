import type { PracticeRequest } from './practice'

/** A reply that is no plain JSON: a page, a picture, a redirect, a reply with headers of its own. */
export class PracticeFile {
  constructor(
    readonly body: BodyInit | null,
    readonly type: string,
    readonly headers: Record<string, string> = {},
    readonly status = 200,
  ) {}
}

/** Answers of the recycling, sale, sales, after-sale and form backends. */
export const ok = (data: unknown = null, more: Record<string, unknown> = {}) => ({ status: 200, data, ...more })
export const no = (message: string, more: Record<string, unknown> = {}) => ({
  status: 500,
  data: null,
  message,
  ...more,
})
/** The nested answer of the newer sales services. */
export const okBody = (body: unknown = null) => ok({ code: 0, msg: '', body })
/** Their refusal: the outer status is 200 all the same. With code -1 some of them say "not found". */
export const noBody = (msg: string, code = 1) => ok({ code, msg, body: null })
/** Answers of the order server. */
export const done = (data: unknown = null) => ({ biz: { returnCode: '1', data, rmk: '' } })
export const refused = (rmk: string, returnCode = '-1') => ({ biz: { returnCode, data: null, rmk } })

/** A refusal in the shape that the request's backend gives it. */
export function refusal({ call, prefix, nested }: PracticeRequest, message: string) {
  if (call) return refused(message)
  if (prefix === 'map') return { status: 310, message }
  return nested ? noBody(message) : no(message)
}

/** Cuts a list to the page that was asked for, whichever names the paging fields have. */
export function cutPage<Row>(rows: Row[], fields: Record<string, unknown>) {
  const size = Number(fields.limit || fields.pageSize || 10)
  const page = Number(fields.page || fields.pageNo || 1)
  return rows.slice((page - 1) * size, page * size)
}

/**
 * Now as the backends write it: "2025-03-18 10:24:06". They and their users share China's time; here the clock of the
 * machine serves both.
 */
export function timeText(time = Date.now()) {
  const local = time - new Date(time).getTimezoneOffset() * 60_000
  return new Date(local).toISOString().slice(0, 19).replace('T', ' ')
}

export const hoursAgo = (hours: number) => timeText(Date.now() - hours * 3_600_000)
export const daysAgo = (days: number) => hoursAgo(24 * days)

/** On that day of the month so many months before the present one. */
export function monthsAgo(months: number, day: number) {
  const now = new Date()
  return timeText(new Date(now.getFullYear(), now.getMonth() - months, day, 10, 24, 6).getTime())
}

/**
 * So many days ago, but not before this month began: what opens on the present month has something to show from its
 * first minute on. What lies further back comes earlier all the same.
 */
export function lately(days: number) {
  const now = new Date()
  const monthStart = new Date(now.getFullYear(), now.getMonth(), 1).getTime()
  return timeText(Math.max(now.getTime() - days * 86_400_000, monthStart + 60_000 / (1 + days)))
}
