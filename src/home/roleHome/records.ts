import { defineHandOver } from '@/common/navigation/handOver'
import type { CreditLineSummary } from '@/common/session/records'
import type { TradeInStyle } from '@/common/trade/tradeIn'

export interface Meeting {
  ams_id: string
  ams_lat: number | string
  ams_lng: number | string
  /** "YYYY-MM-DD hh:mm:ss". */
  ams_start_time: string
  ams_end_time: string
  questionnaire_id: string
}

/** The credit line from which a car owner is paid. */
export interface CreditLineChoice {
  /** The factory whose credit it is, and the transfer point. */
  gcId?: string
  gcName?: string
  jzzydId?: string
  jzzydName?: string
  fwsId?: string
  ed1?: number | string
  ed2?: number | string
  ed3?: number | string
  /** The most that one order may cost. */
  dbxe?: number | string
}

// What the role home shares with the pages of other areas. All are kept: after a reload those pages stand without it.

/** A copy from the user's master record. */
export const edMap = defineHandOver<CreditLineSummary>('edMap', { kept: true })

/** The purchase from a car owner reads it at every show. */
export const recycleCZInfo = defineHandOver<CreditLineChoice>('recycleCZInfo', { kept: true })

/** The look of the trade-in campaign that was opened last, and the name of its coupon reward. */
export const activityInfo = defineHandOver<TradeInStyle>('activityInfo', { kept: true })
export const activityName = defineHandOver<string>('activityName', { kept: true })
