import { reactive } from 'vue'
import { daysAgo } from '@/common/values/dates'
import type { Fields } from '@/common/requests/backend'
import type { Chip } from '@/components/fields/ChipRow.vue'
import { saleChannels, shopClasses, tickedCodes, type Choice } from '../shopForm/codes'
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

export interface DayRange {
  /** "0" today, "7" the last seven days, "2" picked in the calendar, empty: any day. */
  choice: '' | '0' | '7' | '2'
  left: string
  right: string
}

/** Today, the last seven days, or any day again. */
export const recentDays = (choice: '0' | '7' | ''): DayRange => ({
  choice,
  left: daysAgo(Number(choice)),
  right: daysAgo(0),
})

const bounds = ({ choice, left, right }: DayRange) =>
  choice ? { startAddTime: `${left} 00:00:00`, endAddTime: `${right} 23:59:59` } : { startAddTime: '', endAddTime: '' }

/** Chips of which several may be ticked. */
export interface ChipGroup {
  title: string
  chips: Chip[]
  /** What is asked for, joined by ",": the ticked chips, and `untouched` as long as nobody ticked one. */
  codes: string
  untouched: string
  /** A tick counts for the next search, whatever starts it; otherwise "确定" is waited for. */
  atOnce?: boolean
  /** "重置" leaves the ticks. */
  stays?: boolean
}

const group = (title: string, choices: Choice[], more: Partial<ChipGroup> = {}): ChipGroup => ({
  title,
  chips: choices.map(({ text, value }) => ({ name: text, value, check: false })),
  untouched: '',
  codes: more.untouched ?? '',
  ...more,
})

export const channelChips = () => group('销售类型', [...saleChannels].reverse(), { untouched: 'LS,PF', atOnce: true })

export const shopChips = () => ({
  auditStatusList: group('审核状态', auditStates, { untouched: '1,2,-2', atOnce: true }),
  saleTyleList: channelChips(),
  userClass: group(
    '用户分类',
    shopClasses.map(text => ({ text, value: text })),
    { stays: true },
  ),
  userLabel: group('用户标签', [
    { text: '联保认证店', value: '1' },
    { text: 'ZV旗舰店', value: '2' },
    { text: '活动开发终端', value: '3' },
    { text: '连锁终端', value: 'A' },
  ]),
})

/** What a list of shops is searched by. `groups` are the chips of its filter, by the field that each of them fills. */
export function useShopFilters(groups: Record<string, ChipGroup>) {
  const filters = reactive({
    dataKey: '',
    sorting: '',
    /** One of `activityStates`, which only shops have. */
    isJH: '',
    time1: { choice: '', left: '', right: '' } as DayRange,
    groups,
  })
  const all = () => Object.values(filters.groups)

  return Object.assign(filters, {
    choose: (choice: { sorting?: string; isJH?: string; time1?: DayRange }) => void Object.assign(filters, choice),
    tick(group: ChipGroup, chip: Chip) {
      chip.check = !chip.check
      if (group.atOnce) group.codes = tickedCodes(group.chips)
    },
    confirm() {
      for (const group of all()) if (!group.atOnce) group.codes = tickedCodes(group.chips)
    },
    reset() {
      filters.time1 = recentDays('')
      for (const group of all()) {
        if (group.stays) continue
        for (const chip of group.chips) chip.check = false
        group.codes = group.untouched
      }
    },
    /** One request brings the whole list. */
    fields: (): Fields => ({
      searchKey: filters.dataKey,
      ...Object.fromEntries(Object.entries(filters.groups).map(([field, { codes }]) => [field, codes])),
      ...bounds(filters.time1),
      orderBy: filters.sorting,
      page: 1,
      limit: 999,
    }),
  })
}

export type ShopFilters = ReturnType<typeof useShopFilters>
