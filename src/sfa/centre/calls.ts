import { globalData } from '@/app/globalData'
import type { Change } from '@/common/records/action'
import { setsOnly } from '@/common/records/recordChange'
import { requests } from '@/common/requests/backend'
import { needed } from '@/common/requests/failure'
import { dataOf } from '@/common/requests/reply'
import { neededUserId, sessionUser } from '@/common/session/current'
import type { SalesUserDetail } from '@/common/session/records'
import type { ProviderStarLevel } from './stars'

export const readStarLevel = async () =>
  dataOf(
    await requests.recycling<ProviderStarLevel>('appUserService/queryUserStarLevelFws', {
      userId: sessionUser()?.userId,
    }),
  )

/** An empty open id unbinds. */
export const saveOpenId = (wxOpenId: string, userPhone: string, code: string) =>
  requests.recycling('appUserService/saveOpenId', { userId: neededUserId(), wxOpenId, userPhone, code })

/** The sales backend's record of the user. The log-in asks for it too, but tells nobody when it does not come. */
export async function readSalesRecord(): Promise<Pick<SalesUserDetail, 'listSub' | 'listParent'> | undefined> {
  const { salesUser, salesAccount, listSub, listParent } = globalData
  if (salesUser || !salesAccount) return { listSub, listParent }
  return dataOf(await requests.sfa<SalesUserDetail>('/login/userInfo', { userId: salesAccount.userId }))
}

export const askChangeCode = (mobile: string) => requests.sfa('/login/getCodeLogin', { mobile, type: '修改手机号' })

export const changeMobile = (newMobile: string, code: string): Change => ({
  record: setsOnly('own mobile number', { newMobile }),
  send: () =>
    requests.sfa('/common/changeMobile', { userId: needed(globalData.salesAccount?.userId), newMobile, code }),
  maybeDone: '网络异常，手机号可能已修改，请稍后用新号码尝试登录',
})
