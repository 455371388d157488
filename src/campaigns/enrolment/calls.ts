import { globalData } from '@/app/globalData'
import type { Change } from '@/common/records/action'
import { changedRecord } from '@/common/records/recordChange'
import { requests } from '@/common/requests/backend'
import { rowsOf } from '@/common/requests/reply'
import { neededUserId, sessionUser } from '@/common/session/current'
import { readUserStatus } from '@/common/session/userStatus'
import { readParts } from '@/home/shopForm/calls'
import { isEnrolled, type ZavEnrolment } from './enrolment'
import type { CampaignSeries } from './series'

const user = () => ({ userId: sessionUser()?.userId })

/** The user's enrolment, if there is one. */
export const readEnrolment = async (): Promise<ZavEnrolment | undefined> =>
  rowsOf(await requests.recycling<ZavEnrolment[]>('userService/queryZavActList', user()))[0]

/** Only those who are not enrolled, or no longer, come to the form. */
export const enrolShop = (): Change => ({
  record: changedRecord({
    name: 'ZAV enrolment',
    entered: 'nothing',
    read: async () => ({ isEnrolled: isEnrolled(await readEnrolment()) }),
    shown: { isEnrolled: false },
    isDone: now => now.isEnrolled,
  }),
  send: () => requests.recycling('userService/addActAudit', { userId: neededUserId() }),
})

/** The record of the shop that enrols: an employee enrols its employer. */
export async function readEnrollingShop() {
  const { userId } = user()
  if (globalData.loginReply?.YGuser) return (await readParts(userId))?.baseUserInfo
  return globalData.masterRecord ?? readUserStatus(userId)
}

export const readSeries = async () =>
  rowsOf(await requests.recycling<CampaignSeries[]>('baseSettingRuleController/getActGoodsSeriesList', {}))
