import type { Maybe } from '@/common/requests/reply'

export interface DealerContestRow {
  dealer_nc_no?: Maybe<string | number>
  dealer_name?: Maybe<string>
}

type ListName = `list${1 | 2 | 3 | 4 | 5 | 6 | 7 | 8}`
export type ContestBoard = Partial<Record<ListName, Maybe<DealerContestRow[]>>>

export interface DealerContestGroup {
  caption: string
  list: ListName
  places: number
  prize?: string
}

/** More of a group's rows come on request. */
export const rowsAtFirst = 9

export const contestGroups: DealerContestGroup[] = [
  { caption: '第一组', list: 'list1', places: 3, prize: '奖励豪车一部' },
  { caption: '第二组', list: 'list2', places: 9, prize: '奖励面包车一部' },
  { caption: '第三组', list: 'list3', places: 24, prize: '奖励微型面包车一部' },
  { caption: '第四组', list: 'list4', places: 28, prize: '奖励电动车五辆' },
  { caption: '第五组', list: 'list5', places: 59, prize: '奖励茅台2瓶' },
  { caption: '第六组', list: 'list6', places: 3, prize: '奖励茅台1瓶' },
  { caption: '第七组', list: 'list7', places: 2, prize: '奖励茅台2瓶' },
]

/** Each of its rows belongs to the group of that name. */
export const supportingGroup: DealerContestGroup = { caption: '小额配套组', list: 'list8', places: 8 }
export const groupNames = ['第一组', '第二组', '第三组', '第四组', '第五组', '第六组', '第七组', '第八组']

/** Hides the fourth to the seventh character. */
export const maskedName = (name: Maybe<string>) =>
  (name ?? '')
    .split('')
    .map((sign, at) => (at >= 3 && at < 7 ? '*' : sign))
    .join('')
