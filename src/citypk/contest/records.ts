import { defineHandOver } from '@/common/navigation/handOver'
import type { Maybe } from '@/common/requests/reply'
import type { Figure } from './rules'

export interface TierRecord {
  dLj?: Figure
  /** The tier challenge: 0 none, 1 under review, 2 succeeded, 3 failed. */
  dLjAudit?: Figure
}

/** What the contest's home shows of a provider and its city. */
export interface Standing {
  dealerDto?: Maybe<TierRecord>
  dealerMap?: Maybe<ProviderFigures>
  cityMap?: Maybe<CityFigures>
}

export interface ProviderFigures {
  effect_rank?: Figure
  order_count?: Figure
  /** Minutes. */
  order_effect_ave?: Figure
  peak_order_ninety?: Figure
  peak_order_ninety_ratio?: Figure
  common_order_forty?: Figure
  common_order_forty_ratio?: Figure
  /** Minutes behind the next better rank. */
  effect_differ?: Figure
  /** 0: not in the final. */
  is_js?: Figure
  /** 1: has won the honour award. */
  is_ry?: Figure
}

export interface CityFigures {
  city_name?: string
  /** The city's tier. */
  active_level?: Figure
  effect_rank?: Figure
}

export interface ContestRankRow {
  /** "每日" for a single day, otherwise the name of a stage. */
  nameType?: string
  /** A day, or the first and the last day of a range, joined by " - ". */
  add_day?: Maybe<string>
  order_effect_ave?: Figure
  effect_rank?: Figure
  /** What was won; not for cities. */
  jl?: Figure
}

interface Entry {
  shop_name?: string
  city_name?: string
}

interface ContestBoard {
  mybd?: Maybe<{ effect_rank?: Figure; city_name?: string }>
  otherbd?: Maybe<Entry[]>
}

/** The lists of a provider and of its city, the oldest first. */
export interface Statistics {
  dealerPMList?: Maybe<ContestRankRow[]>
  dealerBDList?: Maybe<ContestBoard[]>
  cityPMList?: Maybe<ContestRankRow[]>
  cityBDList?: Maybe<ContestBoard[]>
}

/** The statistics that the contest's home has read for the rankings. */
export const rankingStatistics = defineHandOver<Statistics>('pmMap')
