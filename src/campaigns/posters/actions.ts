import { usePage } from '@/app/page'
import { settings } from '@/app/settings'
import { showToast } from '@/app/ui'
import { sessionUser } from '@/common/session/current'
import { survey } from '@/home/roleHome/steps'
import { openStep } from '@/home/roleHome/targets'
import { openChannelsEvent } from '@/platform/videoChannel'

/** The practice backend's form page takes any id, so that a campaign can be tried without settings. */
const practiceId = import.meta.env.MODE === 'development' ? 'practice' : ''

/** Opens a campaign's questionnaire under the user's name and number. */
export function useQuestionnaire(id: string) {
  const page = usePage()
  return () => {
    const c = id || practiceId
    if (!c) return showToast('问卷暂未开放')
    const user = sessionUser()
    openStep(page, survey({ c }, user?.userPhone, user?.recordName))
  }
}

export function toVideo() {
  const { videoChannel: finderUserName, videoChannelEvent: eventId } = settings
  if (!openChannelsEvent({ finderUserName, eventId })) showToast('请在微信视频号中查看')
}
