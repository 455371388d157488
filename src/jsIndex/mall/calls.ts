import { patient, requests } from '@/common/requests/backend'
import { dataOf, listIn, type Maybe } from '@/common/requests/reply'
import { playingUserId } from '../account/account'

/** Whether the user is in the regional campaign: only then its banner is among the user's. */
export async function readIsInCampaign() {
  const path = 'appUserService/queryUserBannerAndPopUp'
  const reply = await requests.recycling<{ bannerList?: Maybe<{ name?: string }[]> }>(
    path,
    { userId: playingUserId() },
    patient,
  )
  return listIn(dataOf(reply)?.bannerList).some(({ name }) => name === '新疆活动')
}
