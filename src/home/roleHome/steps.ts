import { globalData, type GlobalData } from '@/app/globalData'
import { writeQuery } from '@/app/registry'
import { addresses } from '@/common/backend'
import { carModelPage, questionnairePage } from '@/common/makerAddresses'
import { accountsOf, cloudAccount, sessionUser } from '@/common/session/current'
import { landingPage } from '@/common/session/home'
import { hasPartner, isEmployee, isManager } from '@/common/session/roles'
import { tradeInStyles } from '@/common/tradeIn'
import { storage } from '@/platform/storage'
import type { CreditLineChoice } from './records'

/** What stands on the tapped box or banner, as far as its target depends on it. */
export interface TargetEntry {
  menuTag?: string
  name?: string
  path?: string
}

/** Where a tap leads: to a page, with what is handed to it, or to something that comes first. */
export type Step =
  | OpenStep
  | { first: 'scan' | 'lithium' | 'creditLine' | 'member' | 'noRight' }
  | { first: 'supplier' | 'repair'; target: string }

export interface OpenStep {
  open: string
  hand?: Partial<GlobalData>
}

const nowhere: Step = { open: '' }
const ordering = '/sfa/pages/placeOrder/placeOrder'
const recyclers = '/recycle/pages/batchDeliveryFWS/chooseRecyclers'
const factories = '/recycle/pages/batchDeliveryFWS/chooseFactory'
const zavCampaign = '/activity/ZAV/index'
export const ownProfile = '/jsIndex/pages/zdsList/zdsSH'

const webPage = (cloudurl: string): Step => ({ open: '/cloud/pages/psH5/psd', hand: { cloudurl } })
const carModels = () => webPage(carModelPage)

/** A questionnaire of the form backend, which knows its visitor by the address. */
export function survey(ids: { c: string; c2?: string }, wxphone?: string, wxname?: string): OpenStep {
  const query = writeQuery({ ...ids, wxNum: 111, openid: storage.getText('openid'), wxphone, wxname })
  return { open: '/home/pages/webView', hand: { httpUrl: `${addresses.surveyUrl}applet/appletcapform.jsp?${query}` } }
}

function promotionOrder(): Step {
  const userType = sessionUser()?.userType
  if (userType === 'FWS') return { open: '/pages/zdsList/zdsList?dkxd=1' }
  return userType === 'ZDS' ? { open: ordering } : nowhere
}

function warrantyFigures(): Step {
  const { d_id: dealerId, user_id: userId, dl_top_dealer_status: topDealer } = cloudAccount()
  const query = writeQuery({ dealerId, userId, topDealer, versionNum: 1 })
  return webPage(`${addresses.serverUrl}app/electronicWarranty/warranty.statistics.sixmonth.jsp?${query}`)
}

const wallet = (): Step => ({
  open: '/cloud/pages/psH5/index',
  hand: {
    cloudurl: `${addresses.serverUrl}app/wallet/wallet.index.jsp?${writeQuery({ dealerid: cloudAccount().d_id, pic_version_status: 1 })}`,
  },
})

/** The targets of menus and banners that are no page paths. */
const homeTargetKeys = new Map<string, () => Step>([
  ['sys', () => ({ first: 'scan' })],
  ['cxsp', carModels],
  ['bannercxsp', carModels],
  ['app/carModels/carSearch.html', carModels],
  ['questionnaireSurvey', () => webPage(questionnairePage)],
  ['cjgg', () => ({ open: '/home/pages/cjgg' })],
  ['jfmx', () => ({ open: '/jsIndex/pages/integral/index' })],
  ['hdxd', promotionOrder],
  ['app/electronicWarranty/warranty.statistics.sixmonth.jsp', warrantyFigures],
  ['app/wallet/wallet.index.jsp', wallet],
])

const openAt = (target = ''): Step => homeTargetKeys.get(target)?.() ?? { open: target }

/** A provider whose credit line pays car owners says first from whom it buys. */
const paysCarOwners = ({ edMap } = globalData) => Boolean(Number(edMap?.amount)) && edMap?.type === '支付到车主'

/** Buying from a car owner: with a single credit line there is nothing to choose. */
export const buyFromCarOwner = (lines: CreditLineChoice[]): Step =>
  lines.length === 1
    ? { open: '/recycle/pages/batchDeliveryFWS/recycleCZ', hand: { recycleCZInfo: lines[0] } }
    : { open: factories }

/** Where a box of the menus, a button of the top row or a banner leads. */
export function stepOf(target = '', entry: TargetEntry = {}, creditLines: CreditLineChoice[] = []): Step {
  const user = sessionUser()
  if (entry.menuTag === 'LDJH') return { first: 'lithium' }
  if (isEmployee() && target === zavCampaign) return { first: 'noRight' }
  if (homeTargetKeys.has(target)) return openAt(target)
  if (target === ordering + 'V7') return { first: 'supplier', target }
  if (/sfa|index/.test(target) || isManager()) return { open: target }
  if (target === recyclers && user?.userType === 'FWS' && paysCarOwners()) return { first: 'creditLine' }
  if (target === recyclers) return { open: target }
  if (target === factories) return buyFromCarOwner(creditLines)
  if (entry.name === 'Orvel' || entry.name === 'ZV') return { open: entry.path ?? '' }
  if (entry.name === '终端商调查问卷') return survey({ c: '4710137788470983' }, user?.userPhone, user?.recordName)
  if (target === landingPage) {
    const signed = accountsOf(globalData.loginUserSysPlatform).qorda
    return { open: isEmployee() || (signed && signed.d_qz_img) ? target : '/cloud/pages/deliver/agreementFWS' }
  }
  if (!target) return nowhere
  if (!hasPartner()) return { first: 'member' }
  if (target.includes('batteryRepairs') && user?.userType === 'ZDS') return { first: 'repair', target }
  return { open: target }
}

/** Where a campaign card or a pop-up leads. */
export function activityStep(path = '', name = ''): Step {
  if (isEmployee() && path === zavCampaign) return { first: 'noRight' }
  const hand: Partial<GlobalData> = {}
  if (tradeInStyles[name]) hand.activityInfo = tradeInStyles[name]
  if (name === 'ZV以旧换新券奖励' || name === 'Karsto以旧换新券奖励') hand.activityName = name
  if (name === '会员礼包') return { open: '/partner/pages/lbIndex/hylb', hand }
  if (path === ownProfile) return { open: path + '?onlysee=true&fwsbj=true', hand }
  if (path === '/pages/login/regtext')
    return { open: `${path}?${writeQuery({ nopass: true, baseUserInfo: sessionUser()?.userId, zdsbj: true })}`, hand }
  const step = openAt(path)
  return 'open' in step ? { ...step, hand: { ...step.hand, ...hand } } : step
}

/** Where a reminder or the second pop-up leads. */
export const urlStep = (path?: string): Step => openAt(path)

/** Where a box of the reps leads: their visits are listed by the kind of rep. */
export const repStep = (target: string): Step =>
  target.includes('/customerVisit/pages/list')
    ? { open: `/customerVisit/pages/list?${writeQuery({ type: sessionUser()?.userType })}` }
    : openAt(target)
