import type { VisitDictEntry } from '@/common/requests/dictionary'
import type { Check } from '@/common/forms/checks'
import { sameCode } from '@/common/values/codes'
import { isOutside, type VisitCustomer, type VisitRecord } from '../visits/records'
import { textOf } from '../visits/texts'

/** The class of a visited customer, and the dealer who supplies it. */
export interface DealerLink {
  /** For a customer of the network the class's text, for one outside it its code. */
  userClass: string
  code: string
  /** The code that the backend knows: a typed one is looked up first. */
  confirmed: string
  dealerName: string
  /** The form has rows for the dealer. */
  asked: boolean
}

/** What the backends know of the customer's dealer. */
interface KnownDealer {
  /** On the customer's own master record. */
  ownCode: string
  /** Of the dealer to whom it is related; nothing when there is none. */
  related?: string
}

export const noLink = (): DealerLink => ({ userClass: '', code: '', confirmed: '', dealerName: '', asked: false })

export const isDealerClass = (userClass: unknown) => userClass === '经销商' || userClass === 'JXS'

const handedOver = (customer: VisitCustomer, origin: unknown) =>
  customer.userDealerNcNo || (isOutside(origin) && customer.user_dealer_nc_no) || ''

/** What a form begins with. An open visit's own values go first, the customer's master record comes last. */
export function openingLink(
  customer: VisitCustomer,
  origin: unknown,
  { ownCode, related }: KnownDealer,
  open: VisitRecord = {},
): DealerLink {
  const userClass = textOf(open.userClass || customer.user_class)
  const code = textOf(open.userDealerNcNo || handedOver(customer, origin) || related || ownCode)
  return {
    userClass,
    code,
    confirmed: [ownCode, related].includes(code) ? code : '',
    dealerName: '',
    // A dealer without a code has to get one, or the visit could never end.
    asked:
      related !== undefined ||
      customer.user_type === 'JXS' ||
      (isDealerClass(userClass) && (!code || code !== ownCode)),
  }
}

/** Another class: only a dealer keeps its code. */
export function withClass(link: DealerLink, userClass: string, customer: VisitCustomer, origin: unknown): DealerLink {
  if (!isDealerClass(userClass)) return { ...noLink(), userClass }
  return { ...link, userClass, asked: true, code: isOutside(origin) ? handedOver(customer, origin) : link.code }
}

const isConfirmed = ({ code, confirmed }: DealerLink) => Boolean(code) && code === confirmed
/** It has to be looked up before the record goes out. */
export const isTyped = (link: DealerLink) => link.asked && Boolean(link.code) && !isConfirmed(link)

/** What comes before everything else on the form. */
export const linkChecks = (link: DealerLink): Check[] => [
  [!link.userClass, '请维护用户分类!'],
  [link.userClass === '经销商' && !isConfirmed(link), '请维护关联经销商!'],
]

/** The dictionaries of a customer's classes and of what it is visited for. */
export const classGroup = ({ user_type }: VisitCustomer, origin: unknown) =>
  isOutside(origin) ? 'notVlmClass' : user_type === 'FWS' ? 'fwsClass' : 'zdsClass'

export function goalGroup({ user_type }: VisitCustomer, origin: unknown, userClass: string) {
  if (!userClass) return undefined
  if (isOutside(origin)) return userClass === 'JXS' ? 'jxsvisitGoal' : 'zdsvisitGoal'
  if (user_type !== 'FWS') return 'zdsvisitGoal'
  return userClass === '经销商' ? 'jxsvisitGoal' : 'fwsvisitGoal'
}

export const classText = (classes: VisitDictEntry[], userClass: unknown, origin: unknown) =>
  isOutside(origin)
    ? (classes.find(({ dic_code }) => sameCode(dic_code, userClass))?.dic_value ?? '')
    : textOf(userClass)

/** How many minutes a visit takes at least; 0 without a rule for this province and class. */
export function minimumTime(
  rules: VisitDictEntry[],
  province: string,
  { user_type }: VisitCustomer,
  userClass: string,
): number {
  const plain = { FWS: 'FWS', ZDS: 'ZDS', JXS: 'ZDS' }[String(user_type)]
  const code = userClass === (user_type === 'FWS' ? '经销商' : 'JXS') ? plain && 'JXS' : plain
  const rule = rules.filter(({ dic_name, dic_code }) => dic_name === province && sameCode(dic_code, code)).at(-1)
  return Number(rule?.dic_value) || 0
}
