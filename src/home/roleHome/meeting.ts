import { globalData } from '@/app/globalData'
import { usePage } from '@/app/page'
import { showDialog, showToast } from '@/app/ui'
import { useAction } from '@/common/records/action'
import { isOneOf } from '@/common/values/codes'
import { dateText, serverTime } from '@/common/values/dates'
import { kilometresBetween } from '@/common/values/distance'
import { locate, type CurrentPlace } from '@/common/forms/place'
import { Refusal } from '@/common/requests/reply'
import { sessionUser } from '@/common/session/current'
import { isEmployee } from '@/common/session/roles'
import { readUserStatus } from '@/common/session/userStatus'
import { readHasAnswered, readMeeting } from './calls'
import type { Meeting } from './records'
import { survey, type OpenStep } from './steps'
import { openStep } from './targets'

const farthest = 5

/** Why somebody who is here now can't fill in the meeting's questionnaire. */
function hindranceOf({ ams_lat, ams_lng, ams_start_time: start, ams_end_time: end }: Meeting, here: CurrentPlace) {
  // A meeting without a readable place is nowhere near.
  if (!(kilometresBetween(here.latitude, here.longitude, ams_lat, ams_lng) <= farthest))
    return '仅参加会销人员可填写调查问卷！'
  const now = Date.now()
  if (now > serverTime(start) && now < serverTime(end)) return
  return `调查问卷填写时间是${[start, end].map(time => dateText(time, 'YYYY/MM/DD HH:mm')).join('-')}`
}

/** Gives the way to a meeting's questionnaire, or what keeps the user out of it. */
async function findSurvey(meetingId: string): Promise<OpenStep | string | undefined> {
  const here = await locate()
  if (!here) return
  const meeting = await readMeeting(meetingId)
  if (!meeting) return '未查询到该会销活动'
  const hindrance = hindranceOf(meeting, here)
  if (hindrance) return hindrance

  // The answers are filed under the record's number.
  const record = globalData.masterRecord ?? (await readUserStatus(sessionUser()?.userId))
  if (!record) return
  const { ams_id, questionnaire_id: questionnaireId } = meeting
  try {
    if (await readHasAnswered({ amsId: meetingId, questionnaireId, userNo: record.userRecordNo }))
      return '您已提交问卷调查！'
  } catch (error) {
    // A refused check keeps nobody out.
    if (!(error instanceof Refusal)) throw error
    showToast(error.message)
  }
  return survey({ c: questionnaireId, c2: ams_id }, record.userRecordNo, sessionUser()?.recordName)
}

/** Opens the questionnaire of a sales meeting for those who are there. */
export function useMeeting() {
  const page = usePage()
  const lookUp = useAction()

  async function tell(text: string) {
    if (await showDialog({ text, showCancel: false })) page.leave()
  }

  function openMeeting(meetingId: string) {
    if (!isOneOf(sessionUser()?.userType, 'FWS', 'ZDS') || isEmployee())
      return tell('仅服务商和终端商可填写该调查问卷！')
    return lookUp.read({
      overlay: '加载中',
      load: () => findSurvey(meetingId),
      then: found => (typeof found === 'string' ? tell(found) : found && openStep(page, found)),
    })
  }

  return { openMeeting }
}
