import type { Maybe } from '@/common/requests/reply'

type Count = Maybe<string | number>

/** The maker's coins (Karsto币) of a member. */
export interface CoinBalance {
  /** Can be spent. */
  ky?: Count
  /** Awarded so far. */
  jl?: Count
  /** Spent so far. */
  yy?: Count
}

export const countOf = (count: Count) => count || 0
