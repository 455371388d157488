import type { Change } from '@/common/records/action'
import { changedRecord } from '@/common/records/recordChange'
import { patient, requests } from '@/common/requests/backend'
import { dataOf, payloadOf } from '@/common/requests/reply'
import { neededUserId, sessionUser } from '@/common/session/current'
import { hasEnrolled, type CampaignCardCounts, type CampaignFigures } from './campaign'

export const isShop = () => sessionUser()?.userType === 'ZDS'
export const isProvider = () => sessionUser()?.userType === 'FWS'

/** The figures count whatever the reply's status says. */
export async function readFigures(): Promise<CampaignFigures | undefined> {
  const path = isShop() ? 'zbkController/queryZDSzbkData' : 'zbkController/queryFWSzbkData'
  const reply = await requests.recycling<CampaignFigures>(path, { userId: neededUserId() }, patient)
  const figures = payloadOf(reply)
  return typeof figures === 'object' ? figures : dataOf(reply)
}

/** The user's own counts; other parties than shops and providers have none. */
export function ownCounts(figures: CampaignFigures | undefined): CampaignCardCounts | undefined {
  if (isShop()) return figures
  return (isProvider() && figures?.fwsData) || undefined
}

export const enrol = (): Change => ({
  record: changedRecord({
    name: 'card cash campaign',
    entered: 'nothing',
    async read() {
      const own = ownCounts(await readFigures())
      // A missing mark counts as enrolled, but proves nothing.
      return own?.isCYact == null ? undefined : { isEnrolled: hasEnrolled(own) }
    },
    shown: { isEnrolled: false },
    isDone: now => now.isEnrolled,
  }),
  send: () => requests.recycling('appUserService/cyHNact', { userId: neededUserId() }, patient),
})
