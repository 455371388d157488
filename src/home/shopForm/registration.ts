import { globalData } from '@/app/globalData'
import type { Check } from '@/common/forms/checks'
import { neededUserId } from '@/common/session/current'
import { dealerClass } from './codes'
import type { ShopForm } from './form'
import { accountFields, basicChecks, photoChecks, scopeCheck, sectionChecks } from './save'

export interface RegistrationQuery {
  /** The superior provider, also inside the address of an invitation. */
  pId: string
  q: string
  /** "true": a provider adds a shop under itself. */
  fwsadd: string
  /** "true": the form begins with a stored account, which is the user's own rejected one unless `baseUserInfo` names it. */
  nopass: string
  baseUserInfo: string
  /** Who edits that: the shop itself ("true"), its provider ("true"), or a provider's manager (any text). */
  zdsbj: string
  fwsbj: string
  ywjlbj: string
  /** The account's district, where its record lacks it. */
  userAreaId: string
}

/**
 * applies: somebody new. again: after a rejection. added: by the provider above the shop.
 * own: a shop's own data. shop: edited by its provider. provider: edited by its manager.
 */
type RegistrationMode = 'applies' | 'again' | 'added' | 'own' | 'shop' | 'provider'

export function modeOf(query: Partial<RegistrationQuery>): RegistrationMode {
  if (query.nopass !== 'true') return query.fwsadd === 'true' ? 'added' : 'applies'
  if (!query.baseUserInfo) return 'again'
  if (query.zdsbj === 'true') return 'own'
  return query.ywjlbj ? 'provider' : 'shop'
}

export const isEdit = (mode: RegistrationMode) => mode === 'own' || mode === 'shop' || mode === 'provider'
/** Goes to the reviewers, and its sender to the submitted page. */
export const isApplication = (mode: RegistrationMode) => mode === 'applies' || mode === 'again'

export function superiorOf({ pId, q = '' }: Partial<RegistrationQuery>) {
  if (pId) return pId
  try {
    q = decodeURIComponent(q)
  } catch {
    // It came plain.
  }
  return q.match(/\?pId=([^&#]+)/)?.[1]
}

/** A provider's record has its dealer's code in the maker's order system, and a platform of its own. */
export const isProvider = (form: ShopForm, mode: RegistrationMode) =>
  mode === 'provider' && form.master.userType === 'FWS'

export const registrationChecks = (form: ShopForm, mode: RegistrationMode): Check[] => [
  ...basicChecks(form, mode !== 'provider'),
  [isProvider(form, mode) && form.userClass.name === dealerClass && !form.userClass.dealerCode, '请输入经销商编码'],
  ...photoChecks(form),
  scopeCheck(form),
  ...sectionChecks(form),
]

function operator(mode: RegistrationMode) {
  if (isApplication(mode)) return '-1'
  const employee = mode === 'added' && globalData.actsForEmployer ? globalData.loginReply?.YGuser : undefined
  return employee?.userId ?? neededUserId()
}

/** What an edit sends back of the account's records on the other platforms. */
export const platformFields = ({ parts: { battery, sfa } }: ShopForm) => ({
  recordSaleChannel: battery?.recordSaleChannel,
  recordEnterpriseProperties: battery?.recordEnterpriseProperties,
  shopSales: sfa?.shopSales,
  companySales: sfa?.companySales,
  dealerFields: sfa?.dealerFields,
  dealerMainField: sfa?.dealerMainField,
  dealerBrand: sfa?.dealerBrand,
})

function ownFields(form: ShopForm, mode: RegistrationMode) {
  const { parts, master } = form
  const isOwn = mode === 'own'
  const ofProvider = isProvider(form, mode)
  return {
    sysPlatform: isOwn ? parts.battery?.sysPlatform : ofProvider ? 'SCZX' : 'HSWD',
    userChannel: 1,
    ...platformFields(form),
    fwsSpecializeBrand: master.fwsSpecializeBrand,
    multiAreaBrand: isOwn ? '' : master.multiAreaBrand,
    navigationTab: isOwn ? '' : master.navigationTab,
    userLabel: master.userLabel,
    userDealerNcNo: form.userClass.dealerCode,
    ...(ofProvider && { userCustomerCity: master.userCustomerCity }),
  }
}

const newFields = {
  sysPlatform: 'HSWD',
  recordSaleChannel: '',
  recordEnterpriseProperties: '',
  shopSales: '',
  companySales: '',
  dealerFields: '',
  dealerMainField: '',
  dealerBrand: '',
}

export const registrationRecord = (form: ShopForm, mode: RegistrationMode) => ({
  ...accountFields(form),
  operationUserId: operator(mode),
  ...(isEdit(mode) ? ownFields(form, mode) : newFields),
  userAuditStatus: isApplication(mode) ? '1' : '2',
})
