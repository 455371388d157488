import type { CoinBalance } from '@/campaigns/coins/coins'
import { isOneOf } from '@/common/values/codes'
import type { Maybe } from '@/common/requests/reply'

/** A shop's enrolment in the ZAV campaign, with the coins that it has earned there. */
export interface ZavEnrolment extends CoinBalance {
  audit_status?: Maybe<string | number>
  /** The auditor's note. */
  remark?: string | null
}

export type CampaignState = 'waiting' | 'approved' | 'rejected' | 'early' | 'open' | 'ended' | 'unknown'

const audits: CampaignState[] = ['waiting', 'approved', 'rejected']
const begin = new Date(2024, 0, 1, 0, 0, 1).getTime()
const end = new Date(2024, 4, 31, 23, 59, 59).getTime()

/** An enrolment keeps its state after the campaign's end; without an audit state the clock decides. */
export function campaignState(enrolment: ZavEnrolment | undefined, now: number): CampaignState {
  const audit = enrolment?.audit_status
  if (audit != null && audit !== '') return audits[Number(audit)] ?? 'unknown'
  if (now < begin) return 'early'
  return now <= end ? 'open' : 'ended'
}

export const mayEnrol = (state: CampaignState) => state === 'open' || state === 'rejected'

export const isEnrolled = (enrolment: ZavEnrolment | undefined) => isOneOf(enrolment?.audit_status, 0, 1)

export function timeToBegin(now: number) {
  const hours = Math.floor((begin - now) / 3_600_000)
  return `还有${Math.floor(hours / 24)}天${hours % 24}小时开始`
}
