import { countsBatteries, userType } from '@/common/session/recyclingAccount'
import type { LineRules } from './lines'

/** What holds for the user's lines on the full form and its line page. */
export const fullRules = (toTransferPoint: boolean): LineRules => ({
  needsCount: countsBatteries(),
  countFollowsWeight: toTransferPoint && userType() === 'FWS',
})
