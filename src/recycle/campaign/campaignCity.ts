import type { Action } from '@/common/records/action'
import { useRecord } from '@/common/records/record'
import { sideRead } from '@/common/records/sideRead'
import { readCampaignCity } from '@/common/session/menus'
import { isCampaignCity } from '@/common/session/recyclingAccount'

/**
 * For a form whose order differs in a city of the warranty-card campaign. When the log-in could not find out whether the
 * user's city is one, the form asks again, and at last lets the user go on without the campaign.
 *
 *   const campaign = useCampaignCity(action)
 *   if (!(await campaign.isSettled())) return
 *   <ReadProblem v-bind="campaign.notice.value" />
 */
export function useCampaignCity(action: Action) {
  const record = useRecord(async () => isCampaignCity() ?? readCampaignCity())
  const side = sideRead(record, '质保卡活动', () => true)
  return {
    notice: side.notice,
    /** Before the checks of a submission, which go by the campaign; a failure is told. */
    isSettled: async () => !side.problem() || action.read({ load: record.read, overlay: '加载中' }),
  }
}
