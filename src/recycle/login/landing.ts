import type { Navigation } from '@/app/page'
import { withQuery, type PageAddress } from '@/app/registry'
import { sameCode } from '@/common/values/codes'
import { lockedTexts, recyclingLogin } from '@/common/session/home'
import { collectorTab, isAdmitted, parties, partyOf } from '@/common/session/parties'
import type { BatteryAccount } from '@/common/session/records'

/** The page through which an account came: the log-in, the start page or the identity choice. */
type Door = 'login' | 'start' | 'choice'

/** A message on the page that stays, a page on top of it, or the first page of the new session. */
export type Landing = { message: string } | { open: PageAddress } | { start: PageAddress }

export const recordPage = '/recycle/pages/register/regtext'
export const choicePage = '/recycle/pages/login/selectUser'

function stateLanding(userStatus: unknown, door: Door): Landing {
  if (door === 'start') return { open: recyclingLogin }
  if (sameCode(userStatus, -3)) return { message: '很抱歉! ' + lockedTexts.record }
  if (sameCode(userStatus, 1)) return { open: '/recycle/pages/register/subvue' }
  if (door === 'choice' && sameCode(userStatus, -4)) return { open: recordPage }
  return { open: withQuery(recordPage, { type: userStatus }) }
}

/** Where an account goes on: its state counts before its platform. */
export function landingOf(
  { userStatus, sysPlatform }: Pick<BatteryAccount, 'userStatus' | 'sysPlatform'>,
  door: Door,
): Landing {
  if (!isAdmitted(userStatus)) return stateLanding(userStatus, door)
  if (sysPlatform === 'HSGC' && door === 'login') return { message: '很抱歉! 您没有小程序的使用权限!' }
  if (sysPlatform === 'HSWD') return { start: door === 'choice' ? parties.HSWD.firstPage : collectorTab }
  return { start: partyOf(String(sysPlatform)).firstPage }
}

export function land(landing: Landing, { openPage, restartAt }: Navigation, tell?: (message: string) => void) {
  if ('open' in landing) openPage(landing.open)
  else if ('start' in landing) restartAt(landing.start)
  else tell?.(landing.message)
}
