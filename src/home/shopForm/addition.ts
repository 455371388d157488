import { today } from '@/common/values/clock'
import type { Check } from '@/common/forms/checks'
import type { Chip } from '@/components/fields/ChipRow.vue'
import { neededUserId } from '@/common/session/current'
import { businessScopes, dealerClass, oemAfterSale, onlineOrders } from './codes'
import { accountIn, type ShopForm } from './form'
import { platformFields, type RegistrationQuery } from './registration'
import { accountFields, basicChecks, photoChecks, scopeCheck, sectionChecks } from './save'

/** The form by which a rep or manager adds a service provider; its other modes take up an account that exists. */
export interface AdditionQuery extends RegistrationQuery {
  /** Any text: a provider is added. */
  tjfws: string
}

/** What a provider does business in: whoever adds it decides on the last two. */
export const openScopes = [onlineOrders, oemAfterSale]
export const providerScopes = (): Chip[] =>
  Object.entries(businessScopes).map(([value, name]) => ({ name, value, check: !openScopes.includes(value) }))

export const additionChecks = (form: ShopForm, { tjfws, ywjlbj }: Partial<AdditionQuery>): Check[] => [
  ...basicChecks(form, !tjfws && !ywjlbj),
  [Boolean(tjfws) && !form.managedCity, '请选择所属管辖市'],
  [Boolean(tjfws) && form.userClass.name === dealerClass && !form.userClass.dealerCode, '请输入经销商编码'],
  ...photoChecks(form),
  scopeCheck(form),
  ...sectionChecks(form),
]

/** An account that exists stays what it is. */
const ownRole = (form: ShopForm) => ({
  ...platformFields(form),
  sysPlatform: form.parts.battery?.sysPlatform || (accountIn(form).userType === 'FWS' ? 'SCZX' : 'HSWD'),
  userDealerNcNo: form.userClass.dealerCode,
  userCustomerCity: form.managedCity || form.master.userCustomerCity,
})

const newRole = {
  userType: 'FWS',
  sysPlatform: 'SCZX',
  recordSaleChannel: '集中转运点',
  shopSales: '',
  companySales: '',
  dealerBrand: '',
}

/** The superior of the oil business, when its number is whole. */
function oilDealer({ parts: { baseUserInfo } }: ShopForm) {
  const isWhole = String(baseUserInfo?.oilUpDealerMobile ?? '').length >= 11
  return {
    oilUpDealerMobile: isWhole ? baseUserInfo!.oilUpDealerMobile : '',
    oilUpDealer: isWhole ? baseUserInfo!.oilUpDealer : '',
  }
}

export function additionRecord(form: ShopForm, { tjfws }: Partial<AdditionQuery>, customerCityName?: string) {
  const { userSaleSubType: _, ...account } = accountFields(form)
  return {
    ...account,
    ...(accountIn(form).userId ? ownRole(form) : newRole),
    ...(tjfws && {
      userCustomerCity: form.managedCity,
      customerCityName,
      userChannel: 1,
      userDealerNcNo: form.userClass.dealerCode,
    }),
    ...oilDealer(form),
    userRegid: form.superior.registeredUnder || 0,
    userDate: today(),
    operationUserId: neededUserId(),
    userAuditStatus: '2',
  }
}
