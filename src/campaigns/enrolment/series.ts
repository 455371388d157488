import { isSet, sameCode } from '@/common/values/codes'
import type { Maybe } from '@/common/requests/reply'
import type { BaseUserRecord } from '@/common/session/records'

/** A series of the campaign and how many of it are left. */
export interface CampaignSeries {
  dName?: string
  dType?: Maybe<string | number>
}

/** What keeps a shop from taking part: photos to upload, or photos under audit. */
export type Obstacle = 'upload' | 'audit'

/** Only shops need their photos for it. Audit states that tell nothing leave what was known before. */
export function obstacleOf(record: Partial<BaseUserRecord>, before?: Obstacle): Obstacle | undefined {
  const { userType, userLicenseImgId, userDoorImgId, userLicenseAuditStatus, userDoorAuditStatus } = record
  if (userType !== 'ZDS') return undefined
  if (!isSet(userLicenseImgId) || !isSet(userDoorImgId)) return 'upload'
  const audits = [userLicenseAuditStatus, userDoorAuditStatus]
  if (audits.some(audit => sameCode(audit, 0))) return 'audit'
  if (audits.some(audit => sameCode(audit, 2))) return 'upload'
  return audits.every(audit => sameCode(audit, 1)) ? undefined : before
}
