import type { VisitCustomer } from '../visits/records'

type Code = string | number

/** A provider in the user's cities, or a request to give it another state, on which the head of the province decides. */
export interface ProviderRow extends VisitCustomer {
  /** 1 active, anything else locked. */
  user_status?: Code
  // Of a request.
  id?: Code
  /** Who asked, for which state, and when. */
  user_true_name?: string
  update_status_name?: string
  add_time?: string
  /** Why it was refused. */
  review_note?: string
}

/** How far requests are: 1 they wait, 3 they were refused. Behind 2 stand the providers themselves. */
export type ReviewStatus = 1 | 2 | 3

/** 0 takes a request back, 2 approves and 3 refuses it. */
export type Decision = 0 | 2 | 3
