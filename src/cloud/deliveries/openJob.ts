import type { Navigation } from '@/app/page'
import { writeQuery } from '@/app/registry'
import { settings } from '@/app/settings'
import { ownMobile } from '@/common/session/current'
import { getShareServices, onLaunchMiniProgram } from '@/platform/share'

/** Hands a job to the maker's mini-programme, where the phone has the chat app that runs it. */
export async function openJob({ openPage }: Navigation, dId: string) {
  // In a browser the job opens here instead, on top of the list.
  onLaunchMiniProgram(() => openPage('/cloud/pages/DistributionList/Distrlidet', { dId }))
  const weixin = (await getShareServices()).find(({ id }) => id === 'weixin')
  weixin?.launchMiniProgram({
    id: settings.miniProgramId,
    type: settings.miniProgramType,
    path: `sfa/pages/login/kong?${writeQuery({ dId, urlType: 7, userType: 'FWS', mobile: ownMobile() })}`,
  })
}
