import { globalData } from '@/app/globalData'
import { goBack } from '@/app/stack'
import { showDialog, showLoading, showToast } from '@/app/ui'
import { networkText, showRefusal } from '@/common/action'
import { requests } from '@/common/backend'
import { sameCode } from '@/common/codes'
import { locate } from '@/common/place'
import { sessionUser } from '@/common/session/current'
import { isEmployee } from '@/common/session/roles'
import { NetworkError } from '@/platform/http'
import { survey } from './steps'
import { openStep } from './targets'

interface Meeting {
  ams_id: string
  ams_lat: number | string
  ams_lng: number | string
  /** "YYYY-MM-DD hh:mm:ss". */
  ams_start_time: string
  ams_end_time: string
  questionnaire_id: string
}

const farthest = 5
const radians = (degrees: number | string) => (Number(degrees) * Math.PI) / 180

/** The distance of two places in km, to a tenth of a metre. */
function space(lat1: number | string, lng1: number | string, lat2: number | string, lng2: number | string) {
  const [from, to] = [radians(lat1), radians(lat2)]
  const north = Math.sin((from - to) / 2) ** 2
  const east = Math.sin((radians(lng1) - radians(lng2)) / 2) ** 2
  const distance = 2 * Math.asin(Math.sqrt(north + Math.cos(from) * Math.cos(to) * east)) * 6378.137
  return Math.round(distance * 10000) / 10000
}

/** Phones differ on dates with hyphens; with slashes all of them read them. */
const slashed = (time?: string) => (time ?? '').replaceAll('-', '/')

/** Opens the questionnaire of a sales meeting for those who are there. Gives what keeps the user out of it. */
async function openMeeting(amsId: string): Promise<string | undefined> {
  const here = await locate()
  if (!here) return
  const reply = await requests.doPost3<Meeting>('baseSettingRuleController/getActMeetingSaleInfo', { amsId })
  if (!sameCode(reply.status, 1) || !reply.data) return void showRefusal(reply)
  const { ams_id, ams_lat, ams_lng, ams_start_time, ams_end_time, questionnaire_id } = reply.data
  // A meeting without a readable place is nowhere near.
  if (!(space(here.latitude, here.longitude, ams_lat, ams_lng) <= farthest)) return '仅参加会销人员可填写调查问卷！'
  const [start, end] = [slashed(ams_start_time), slashed(ams_end_time)]
  const now = Date.now()
  if (!(now > new Date(start).getTime() && now < new Date(end).getTime()))
    return `调查问卷填写时间是${start.slice(0, 16)}-${end.slice(0, 16)}`

  const userRecordNo = globalData.baseUserInfo?.userRecordNo
  const repeated = await requests.doPost3<{ flag?: number }>('baseSettingRuleController/checkAmsReSubmit', {
    amsId,
    questionnaireId: questionnaire_id,
    userNo: userRecordNo,
  })
  if (!sameCode(repeated.status, 1)) showRefusal(repeated)
  else if (sameCode(repeated.data?.flag, -1)) return '您已提交问卷调查！'
  openStep(survey({ c: questionnaire_id, c2: ams_id }, userRecordNo, sessionUser()?.recordName))
}

async function showModel(text: string) {
  if (await showDialog({ text, showCancel: false })) goBack()
}

export async function getActMeetingSaleInfo(amsId: string) {
  const userType = sessionUser()?.userType
  if ((userType !== 'FWS' && userType !== 'ZDS') || isEmployee()) return showModel('仅服务商和终端商可填写该调查问卷！')
  const close = showLoading('加载中')
  let refusal: string | undefined
  try {
    refusal = await openMeeting(amsId)
  } catch (error) {
    if (!(error instanceof NetworkError)) throw error
    showToast(networkText)
  } finally {
    close()
  }
  if (refusal) await showModel(refusal)
}
