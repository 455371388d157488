import { recentDays, timesOf, type DayRange } from '@/common/values/dates'
import { reactive, toRefs } from 'vue'
import { useKept } from '@/common/forms/draft'
import type { Fields } from '@/common/requests/backend'
import { saleChannels, shopClasses, type Choice } from '../shopForm/codes'
import { auditStates } from './records'

export const sortKeys: Choice[] = [
  { text: '距离由近到远', value: 'distance' },
  { text: '名称拼音排序', value: 'name' },
  { text: '注册时间正序排列', value: 'timeAsc' },
  { text: '注册时间倒序排列', value: 'timeDesc' },
]

/** How a shop does with its provider. */
export const activityStates: Choice[] = [
  { text: '正常', value: '1' },
  { text: '待活跃', value: '2' },
  { text: '已流失', value: '3' },
]

/** Chips of which several may be ticked. */
export interface ChipGroup {
  title: string
  choices: Choice[]
  /** The codes that are asked for as long as nobody ticked one. */
  untouched: string
  /** "重置" leaves the ticks. */
  stays?: boolean
}

const group = (title: string, choices: Choice[], untouched = ''): ChipGroup => ({ title, choices, untouched })

export const channelChips = () => group('销售类型', [...saleChannels].reverse(), 'LS,PF')

export const shopChips = () => ({
  auditStatusList: group('审核状态', auditStates, '1,2,-2'),
  saleTyleList: channelChips(),
  userClass: {
    ...group(
      '用户分类',
      shopClasses.map(text => ({ text, value: text })),
    ),
    stays: true,
  },
  userLabel: group('用户标签', [
    { text: '联保认证店', value: '1' },
    { text: 'ZV旗舰店', value: '2' },
    { text: '活动开发终端', value: '3' },
    { text: '连锁终端', value: 'A' },
  ]),
})

/** What the filter sheet holds. */
export interface ChosenShops {
  /** The ticked codes of each group that was touched. */
  ticked: Record<string, string[] | undefined>
  days: DayRange
}

export const allShops = (): ChosenShops => ({ ticked: {}, days: recentDays('') })

export const isNarrowed = ({ ticked, days }: ChosenShops) =>
  Boolean(days.choice) || Object.values(ticked).some(codes => codes?.length)

export const noSearch = () => ({
  dataKey: '',
  sorting: '',
  /** One of `activityStates`, which only shops have. */
  isJH: '',
  chosen: allShops(),
})
type ShopSearch = ReturnType<typeof noSearch>

export type ShopQuestion = Fields & { days: DayRange }

/** One request brings the whole list. */
export function searchFields(
  { dataKey, sorting, chosen }: ShopSearch,
  groups: Record<string, ChipGroup>,
): ShopQuestion {
  const codesOf = ([field, { untouched }]: [string, ChipGroup]) => [field, chosen.ticked[field]?.join() ?? untouched]
  return {
    searchKey: dataKey,
    ...Object.fromEntries(Object.entries(groups).map(codesOf)),
    days: chosen.days,
    orderBy: sorting,
    page: 1,
    limit: 999,
  }
}

/** The question with the days as they are now. */
export function fieldsOf({ days, ...fields }: ShopQuestion): Fields {
  const [startAddTime, endAddTime] = timesOf(days)
  return { ...fields, startAddTime, endAddTime }
}

/** What a list of shops is searched by. `groups` are the chips of its filter, by the field that each of them fills. */
export function useShopFilters(groups: Record<string, ChipGroup>) {
  const search = useKept('shop filters', noSearch())
  return reactive({
    ...toRefs(search),
    groups,
    choose: (choice: Partial<ShopSearch>) => void Object.assign(search, choice),
    fields: () => searchFields(search, groups),
  })
}

export type ShopFilters = ReturnType<typeof useShopFilters>
