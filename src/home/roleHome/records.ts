import { defineHandOver } from '@/common/navigation/handOver'
import type { CreditLineSummary } from '@/common/session/records'

export interface Meeting {
  ams_id: string
  ams_lat: number | string
  ams_lng: number | string
  /** "YYYY-MM-DD hh:mm:ss". */
  ams_start_time: string
  ams_end_time: string
  questionnaire_id: string
}

// What the role home shares with the pages of other areas. All are kept: after a reload those pages stand without it.

/** A copy from the user's master record. */
export const creditSummary = defineHandOver<CreditLineSummary>('edMap', { kept: true })
