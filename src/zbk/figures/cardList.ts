import { monthOf } from '@/common/values/dates'
import { dealerClass, shopClasses } from '@/home/shopForm/codes'

/** What the openers of the month's card list pass. */
export interface CardListQuery {
  startDay: string
  dealer_id: string
  userId: string
  dealerId1: string
  /** Not empty: begins with the filter for commercial vehicles at electricians. */
  screen: string
  /** The month beside `screen` and `userId`. */
  date: string
}

export const filterGroups = [
  { field: 'userClass', title: '用户分类', values: [...shopClasses, dealerClass] },
  {
    field: 'fgkField',
    title: '使用领域',
    values: ['启停乘用车', '普通乘用车', '普通商用车', '船用', '驻车空调', '农机轻卡', '发电机组', '工程机械'],
  },
  { field: 'goodsBrand', title: '产品品牌', values: ['Karsto', 'Brenlo', 'Orvel', 'ZV'] },
] as const

type FilterField = (typeof filterGroups)[number]['field']

/** The chosen values of each group. */
export type CardFilters = Record<FilterField, string[]>

export const noFilters = (): CardFilters => ({ userClass: [], fgkField: [], goodsBrand: [] })

const commercialAtElectricians = (): CardFilters => ({
  userClass: ['电工电器店', '商用车维修店'],
  fgkField: ['普通商用车', '驻车空调'],
  goodsBrand: [],
})

/** Joined in the order of their group, in whichever order they were chosen. */
export const filterFields = (filters: CardFilters) =>
  Object.fromEntries(
    filterGroups.map(({ field, values }) => [field, values.filter(value => filters[field].includes(value)).join(',')]),
  ) as Record<FilterField, string>

/** Whose cards of which month the list begins with, and its filters. */
export function cardListStart(query: Partial<CardListQuery>, ownUserId = '') {
  const { startDay, dealer_id: dealerId = '', userId = '', dealerId1 = '', screen, date } = query
  return {
    month: monthOf(startDay || (screen && userId && date)) || monthOf(Date.now()),
    party: { dealerId, userId: userId || (screen ? ownUserId : ''), dealerId1 },
    filters: screen ? commercialAtElectricians() : noFilters(),
  }
}

export type CardQuestion = ReturnType<typeof cardListStart>['party'] &
  Record<FilterField, string> & { month: string; searchKey: string }
