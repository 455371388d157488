import { globalData } from '@/app/globalData'
import { resolveTarget, writeQuery, type Target } from '@/app/registry'
import { restartAt, setFirstPage } from '@/app/stack'
import { accountsOf, roleOf } from './current'

export const loginPage = '/pages/login/login'
export const entryPage = '/pages/login/index'
export const landingPage = '/cloud/pages/deliver/deliveryItem'
export const myCentre = '/sfa/pages/myCenter/myCenter'
export const roleHome = '/home/pages/newHome'

/** The report orders of a factory employee's factory. */
export const factoryPage = (userType = '', factoryId = '', userId = '') =>
  '/recycle/pages/tabBar/batterySale/batterySaleSCZX?' + writeQuery({ type: userType, factoryId, userId })

const isAttendance = (userType?: string) => userType === 'KQDK_XSZL' || userType === 'KQDK_RS'

/** Where the role of this session begins. */
export function firstPage() {
  const reply = globalData.loginUserSysPlatform
  if (!reply?.user) return entryPage
  const { userType, wxOpenId, userId } = reply.user
  if (isAttendance(userType)) return myCentre
  if (roleOf(reply) === 'HSGC-YG') return factoryPage(userType, wxOpenId, userId)
  return (userType === 'FWS' || userType === 'ZDS') && accountsOf(reply).qorda ? landingPage : roleHome
}

/** The page that an address named before its reader had logged in. */
let wanted: Target | undefined
export const goOnAfterLogin = (target: Target) => void (wanted = target)

/** Ends a log-in: on the page that was asked for, else on the delivery landing. */
export function openLanding() {
  const target = wanted
  wanted = undefined
  return target ? restartAt('/' + target.path, target.query) : restartAt(landingPage)
}

/**
 * The home button. Whoever can log in the ordinary way starts afresh with the stored token; the others, whom that
 * would sign out, go to the first page of their role.
 */
export function goHome() {
  const first = firstPage()
  restartAt(first === landingPage || first === myCentre ? entryPage : first)
}

/** Tells the frame where "back" leads from a single page, and where it does nothing. */
export function installHome() {
  setFirstPage(firstPage, path => '/' + path === roleHome || path === resolveTarget(firstPage())?.path)
}
