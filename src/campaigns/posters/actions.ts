import { usePage } from '@/app/page'
import { settings } from '@/app/settings'
import { sessionUser } from '@/common/session/current'
import { survey } from '@/home/roleHome/steps'
import { openStep } from '@/home/roleHome/targets'
import { channelEventOpener } from '@/platform/videoChannel'

/** The practice backend's form page takes any id, so that a campaign can be tried without settings. */
const practiceId = import.meta.env.MODE === 'development' ? 'practice' : ''

/** What a campaign's button opens. Where there is nothing to open, its `note` stands in the button's place. */
export interface CampaignWay {
  open?(): void
  note: string
}

/** Opens a campaign's questionnaire under the user's name and number. */
export function useQuestionnaire(id: string): CampaignWay {
  const page = usePage()
  const formId = id || practiceId
  const open = () => openStep(page, survey({ c: formId }, sessionUser()?.userPhone, sessionUser()?.recordName))
  return { ...(formId && { open }), note: '问卷暂未开放' }
}

/** Opens the event in the maker's video channel. */
export function videoEvent(): CampaignWay {
  const { videoChannel: finderUserName, videoChannelEvent: eventId } = settings
  const open = finderUserName && eventId ? channelEventOpener({ finderUserName, eventId }) : undefined
  return { open, note: '请在微信视频号中查看' }
}
