import type { PriceRuleRow } from '@/common/values/prices'
import { isDirectRecycler, isTransferPoint, publishesForCompany, userType } from '@/common/session/recyclingAccount'

export const allTypes = '全部类型'

/** The row that prices a battery type: the last one that applies, be it the type's own or the unified one. */
export const priceFor = (type: string | undefined, rows: PriceRuleRow[]) =>
  rows.filter(({ gpRuleName }) => gpRuleName === allTypes || (type && gpRuleName === type)).at(-1)

const queryTypes = {
  direct: ['3', isDirectRecycler],
  transferPoint: ['4', isTransferPoint],
  company: ['5', publishesForCompany],
  shop: ['6', () => userType() === 'ZDS'],
} as const

/** Which of a unit's price lists to ask for: the standard one, or that of the last of these rules that holds. */
export const priceQueryType = (...rules: (keyof typeof queryTypes)[]) =>
  rules.reduce<string>((type, rule) => (queryTypes[rule][1]() ? queryTypes[rule][0] : type), '2')
