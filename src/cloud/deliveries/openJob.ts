import { writeQuery } from '@/app/registry'
import { settings } from '@/app/settings'
import { openPage } from '@/app/stack'
import { getShareServices, onLaunchMiniProgram } from '@/platform/share'
import { storage } from '@/platform/storage'

// In a browser the job opens here instead, on top of the list.
onLaunchMiniProgram(({ path }) => {
  const dId = new URLSearchParams(path.split('?')[1]).get('dId')
  openPage('/cloud/pages/DistributionList/Distrlidet', { dId })
})

/** Hands a job to the maker's mini-programme, where the phone has the chat app that runs it. */
export async function openJob(dId: string) {
  const weixin = (await getShareServices()).find(({ id }) => id === 'weixin')
  weixin?.launchMiniProgram({
    id: settings.miniProgramId,
    type: settings.miniProgramType,
    path: `sfa/pages/login/kong?${writeQuery({ dId, urlType: 7, userType: 'FWS', mobile: storage.getText('mobile') })}`,
  })
}
