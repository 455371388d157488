import type { DistributeOrderDetail, JobReceiver } from './records'

/** The service address of an order, its parts run together. */
export const addressText = (at: JobReceiver = {}) =>
  [at.receiverState, at.receiverCity, at.receiverDistrict, at.receiverTown, at.receiverAddress].join('')

/** The service address of a job: the changed one where there is one. */
export const jobAddress = ({ TradeDistributeDelivery: changed, orderDeliveryInfo }: DistributeOrderDetail) =>
  changed ? (changed.receiverAddress ?? '') : addressText(orderDeliveryInfo)

/** Reads "YYYY-MM-DD hh:mm:ss" as local time; phones' browsers differ on that text. Gives NaN for anything else. */
export function serverTime(text: string | undefined | null) {
  const parts = /^(\d{4})-(\d{1,2})-(\d{1,2})(?:[ T](\d{1,2}):(\d{1,2})(?::(\d{1,2}))?)?/.exec(text ?? '')
  if (!parts) return NaN
  const [year, month, day, hours = 0, minutes = 0, seconds = 0] = parts.slice(1).map(part => Number(part ?? 0))
  return new Date(year, month - 1, day, hours, minutes, seconds).getTime()
}

/** The hours between two moments, cut after the second decimal; empty when a time is missing. */
export function hoursText(from: number, to: number) {
  const hours = (to - from) / 3600000
  return Number.isFinite(hours) ? String(Math.trunc(hours * 100 + Math.sign(hours) * 1e-7) / 100) : ''
}

/** "2024-05-06 12:34:56" as a list shows it: 24-05-06 12:34. */
export const shortTime = (text: string | undefined | null) => text?.slice(2, 16) ?? ''
