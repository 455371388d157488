import { isOneOf, isSet, sameCode } from '@/common/values/codes'
import { exact } from '@/common/values/numbers'
import { listIn, type Maybe } from '@/common/requests/reply'

type Code = string | number
type Figure = Maybe<Code>

/** What a shop of the programme has bought and paid, by the month. */
export interface ProgrammeStatement {
  /** The shop's filing record. */
  id: Code
  ydName?: string
  /** The number and the user id of the shop's own account. */
  ydVlmUserNo?: Code
  ydVlmUserId?: Code
  billBuyAmount?: Figure
  billPaymentedAmount?: Figure
  billUnpaidAmount?: Figure
  list?: Maybe<StatementEntry[]>
}

export interface StatementEntry {
  id: Code
  year?: Code
  month?: Code
  status?: Code
  statusName?: string
  billPaymentedAmount?: Figure
  unpassReason?: string
  /** File ids of the proofs; they come with the single entry. */
  paymentImg1?: Code
  paymentImg2?: Code
  paymentImg3?: Code
  paymentVideo?: Code
}

export const states = { waiting: 1, returned: 2, confirmed: 3, notPassed: 5 }

/** The shop has still to confirm it. */
export const isWaiting = ({ status }: Partial<StatementEntry>) => sameCode(status, states.waiting)

/** The provider may change and delete it. */
export const isOpen = ({ status }: Partial<StatementEntry>) =>
  isOneOf(status, states.waiting, states.returned, states.notPassed)

/** Whether the shop has answered everything. A reply without entries doesn't tell. */
export const isAnswered = ({ list }: ProgrammeStatement) => Array.isArray(list) && !list.some(isWaiting)

export const entriesOf = (statement: ProgrammeStatement | undefined) => listIn(statement?.list)

export const reasonOf = ({ status, unpassReason = '' }: StatementEntry) =>
  sameCode(status, states.returned)
    ? `退回原因：${unpassReason}`
    : sameCode(status, states.notPassed)
      ? `不通过原因：${unpassReason}`
      : ''

export const photosOf = ({ paymentImg1, paymentImg2, paymentImg3 }: Partial<StatementEntry>) =>
  [paymentImg1, paymentImg2, paymentImg3].filter(isSet).map(String)

export interface Month {
  year: number
  month: number
}

/** A month of the wheel, which has no years: the latest one that has begun. Confirming a past month leaves it alone. */
export function pickedMonth(month: number, current: Partial<Month> = {}, today = new Date()): Month {
  const [year, latest] = [today.getFullYear(), today.getMonth() + 1]
  const hasBegun = (one: Month) => one.year * 12 + one.month <= year * 12 + latest
  const same = { year: Number(current.year), month }
  if (sameCode(current.month, month) && hasBegun(same)) return same
  return { year: month > latest ? year - 1 : year, month }
}

export interface EntryForm extends Month {
  amount: string
  photos: string[]
  video: string
}

/** A stored entry as the form shows it; an empty form without one. A month that is left alone keeps its year. */
export function formOf(entry: Partial<StatementEntry> = {}): Omit<EntryForm, keyof Month> & Partial<Month> {
  const month = Number(entry.month) || undefined
  return {
    year: month && (Number(entry.year) || pickedMonth(month).year),
    month,
    amount: String(entry.billPaymentedAmount ?? ''),
    photos: photosOf(entry),
    video: isSet(entry.paymentVideo) ? String(entry.paymentVideo) : '',
  }
}

/** Whether a stored entry is what the form holds. */
export const holds = (entry: StatementEntry, { year, month, amount, photos, video }: EntryForm) =>
  Number(entry.year) === year &&
  Number(entry.month) === month &&
  exact(entry.billPaymentedAmount).eq(exact(amount)) &&
  photosOf(entry).join() === photos.join() &&
  sameCode(entry.paymentVideo, video)
