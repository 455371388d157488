import type { Target } from '@/app/registry'
import { recyclingStart } from './home'

/** Pages that need no session: their addresses open directly. */
const openPages = [
  'pages/login/index',
  'pages/login/login',
  'pages/login/pickUser',
  'pages/login/subvue',
  'sfa/pages/login/kong',
  'sfa/pages/login/register',
  'sfa/pages/login/pickCompany',
  'recycle/pages/batchDeliveryFWS/index',
  'recycle/pages/index/index',
  'recycle/pages/register/regUser',
  'recycle/pages/register/register',
  'recycle/pages/register/regxieyi',
  'recycle/pages/register/subvue',
  'recycle/pages/login/login',
  'recycle/pages/login/selectUser',
  'recycle/pages/login/forgetPw',
  'recycle/pages/login/password',
  'cloud/pages/joint-guarantee/createOrder',
  'partner/pages/index/index',
  'partner/pages/index/reguser1',
  'partner/pages/index/reguser2',
  'partner/pages/index/reguser3',
  'partner/pages/epIndex/epIndex',
  'partner/pages/epIndex/jxsFx',
  'partner/pages/jsIndex/jsFx',
  'activity/karstoTicket/share',
]

/** Pages of those who log in to the recycling chain alone. */
export const partyPages = /^recycle\/pages\/(myCenter|register|test|tabBar\/recycleOrder)\//

export const needsNoSession = ({ path, query }: Target) =>
  openPages.includes(path) || (path === 'pages/login/regtext' && !query.nopass && !query.fwsadd)

/** A log-in that is under way on a page needs no second one beside it. */
export const logsIn = (target: Target) =>
  needsNoSession(target) && (target.path.includes('login/') || `/${target.path}` === recyclingStart)
