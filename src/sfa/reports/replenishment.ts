/*
 * Drives the replenishment report, whose daily and weekly forms differ in the texts of a
 * `ReportKind` and in the group of intervals. The address gives the report type and dates, and the
 * kept choices give the filters and the sort key. Each change of a choice is written to `choices`
 * first and then starts a new search, which reads them all again.
 */
import { reactive, ref, shallowRef } from 'vue'
import { usePage } from '@/app/page'
import { useKept } from '@/common/forms/draft'
import { useAction } from '@/common/records/action'
import { sameCode } from '@/common/values/codes'
import { queryDicList } from '@/common/requests/dictionary'
import { usePagedList } from '@/common/records/pagedList'
import { quietly } from '@/common/requests/quietly'
import { readReplenishment } from './calls'

export interface ReportKind {
  heading(startDate: string, endDate: string): string
  note?: string
  intervalTitle: string
  /** Of the columns with the sort keys 1 and 2. */
  heads: [string, string]
}

/**
 * `2024-05-01` becomes 2024年05月01日. A text without three parts, such as the empty default, comes
 * back as it is.
 */
function chineseDate(date: string) {
  const [year, month, day] = date.split('-')
  return day ? `${year}年${month}月${day}日` : date
}

export const dayReport: ReportKind = {
  heading: startDate => `${chineseDate(startDate)}终端补货日报`,
  note: '*建议补货量=功能上线日起终端质保卡数量之和-给终端配送数量之和',
  intervalTitle: '建议补货区间',
  heads: ['当日质保卡量', '建议补货量'],
}

export const weekReport: ReportKind = {
  heading: (startDate, endDate) => `${chineseDate(startDate)}-${chineseDate(endDate)}终端动销周报`,
  intervalTitle: '本周配送量区间',
  heads: ['本周质保卡量', '本周配送量'],
}

export function useReplenishmentReport(kind: ReportKind) {
  const { query } = usePage<{ reportType: string; startDate: string; endDate: string }>()
  const { reportType = '-1', startDate = '', endDate = '' } = query
  const action = useAction()
  const choices = useKept('filters', { keyName: '', userClass: '', intervalValue: '', orderByType: 2 })
  const list = usePagedList({
    filters: choices,
    // Built anew at each call, so a search takes the choices as they stand then.
    question: () => ({ reportType, startDate, endDate, ...choices }),
    load: readReplenishment,
    whole: true,
  })
  const search = list.restartKeepingRows

  // Makes one drop-down filter over the entries of a dictionary group. User classes are sent by
  // their `dic_value`, while intervals show that value but send their `dic_name`.
  function useFilter(field: 'userClass' | 'intervalValue', title: string, all: string, group: string) {
    const options = shallowRef<{ text: string; value: string }[]>()
    const show = ref(false)
    async function load() {
      const entries = (await queryDicList(group)).map(entry => ({
        text: entry.dic_value,
        value: field === 'userClass' ? entry.dic_value : entry.dic_name,
      }))
      // The empty value is also what the choices start with, so "all" is the selected entry at
      // first.
      options.value = [{ text: all, value: '' }, ...entries]
    }
    // Read ahead without waiting; if this fails, `options` stays undefined and `open` reads again.
    void quietly(load())

    // `reactive` unwraps the refs, so `show` and `options` are used without `.value` from outside.
    return reactive({
      field,
      title,
      options,
      show,
      /** Entries that did not come with the page are asked for again. */
      async open() {
        // With the entries there, no read is made. Otherwise the list opens only if the read
        // succeeds.
        show.value = Boolean(options.value) || (await action.read({ load, overlay: '加载中' }))
      },
      choose(value: string) {
        choices[field] = value
        void search()
      },
    })
  }

  // Any type but 1 takes the weekly intervals, also the default -1.
  const intervals = sameCode(reportType, 1) ? 'zvReplenishmentDay' : 'zvReplenishmentWeek'
  const filters = [
    useFilter('userClass', '用户分类', '全部', 'zdsClass'),
    useFilter('intervalValue', kind.intervalTitle, '全部区间', intervals),
  ]

  function sortBy(key: number) {
    choices.orderByType = key
    void search()
  }

  return { heading: kind.heading(startDate, endDate), choices, filters, list, search, sortBy }
}
