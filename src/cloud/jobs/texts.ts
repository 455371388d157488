import type { FullJob, JobReceiver } from './records'

/** The service address of an order, its parts run together. */
export const addressText = (at: JobReceiver = {}) =>
  [at.receiverState, at.receiverCity, at.receiverDistrict, at.receiverTown, at.receiverAddress].join('')

/** The service address of a job: the changed one where there is one. */
export const jobAddress = ({ TradeDistributeDelivery: changed, orderDeliveryInfo }: FullJob) =>
  changed ? (changed.receiverAddress ?? '') : addressText(orderDeliveryInfo)

/** A question about a job, below whom it is for and where. */
export const askAbout = (name: string | undefined, address: string, question: string) =>
  [[name, address].filter(Boolean).join('，'), question].filter(Boolean).join('\n')

/** The hours between two moments, cut after the second decimal; empty when a time is missing. */
export function hoursText(from: number, to: number) {
  const hours = (to - from) / 3600000
  return Number.isFinite(hours) ? String(Math.trunc(hours * 100 + Math.sign(hours) * 1e-7) / 100) : ''
}

/** "2024-05-06 12:34:56" as a list shows it: 24-05-06 12:34. */
export const shortTime = (text: string | undefined | null) => text?.slice(2, 16) ?? ''
