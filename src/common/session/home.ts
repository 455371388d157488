import { globalData } from '@/app/globalData'
import { withQuery, type PageAddress } from '@/app/registry'
import { restartAt, setFirstPage } from '@/app/stack'
import { accountsOf, roleOf } from './current'
import { isAdmitted, partyOf } from './parties'

export const loginPage = '/pages/login/login'
export const entryPage = '/pages/login/index'
export const recyclingLogin = '/recycle/pages/login/login'
export const landingPage = '/cloud/pages/deliver/deliveryItem'
export const myCentre = '/sfa/pages/myCenter/myCenter'
export const roleHome = '/home/pages/newHome'

/** The report orders of a factory employee's factory. */
export const factoryPage = (userType = '', factoryId = '', userId = '') =>
  withQuery('/recycle/pages/tabBar/batterySale/batterySaleSCZX', { type: userType, factoryId, userId })

function partyPage(): PageAddress {
  if (!globalData.userList) return entryPage
  return isAdmitted(globalData.userList.userStatus) ? partyOf().firstPage : recyclingLogin
}

/** Where the role of a session begins. An employee keeps its own, also while its employer stands as the user. */
export function firstPage(reply = globalData.loginUserSysPlatform): PageAddress {
  const user = reply?.YGuser ?? reply?.user
  if (!user) return partyPage()
  const { userType, wxOpenId, userId } = user
  if (userType === 'KQDK_XSZL' || userType === 'KQDK_RS') return myCentre
  if (roleOf(reply) === 'HSGC-YG') return factoryPage(userType, wxOpenId, userId)
  return (userType === 'FWS' || userType === 'ZDS') && accountsOf(reply).qorda ? landingPage : roleHome
}

/**
 * The home button. Whoever can log in the ordinary way starts afresh with the stored token; the others, whom that
 * would sign out, go to the first page of their role.
 */
export function goHome() {
  const first = firstPage()
  restartAt(first === landingPage || first === myCentre ? entryPage : first)
}

/** Where "返回首页" leads: the role home, which a party of the recycling log-in does not have. */
export const homePage = (): PageAddress => (globalData.loginUserSysPlatform ? roleHome : firstPage())

/** Tells the frame where "back" leads from a single page. */
export const installHome = () => setFirstPage(firstPage, roleHome)
