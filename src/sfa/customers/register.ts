import { shallowRef, toRefs, watch } from 'vue'
import { usePage } from '@/app/page'
import { useKept } from '@/common/forms/draft'
import { usePagedList } from '@/common/records/pagedList'
import { quietly } from '@/common/requests/quietly'
import { useRecord } from '@/common/records/record'
import { recentDays, timesOf } from '@/common/values/dates'
import { getPosition, type Point } from '@/platform/location'
import { readCustomerPage, readGridAreas, readMapCustomers, readSegments, type GridArea } from './calls'

const byDistance = '1'

export const sortOptions = [
  { text: '距离由近到远', value: byDistance },
  { text: '名称拼音排序', value: '2' },
  { text: '拜访时间正序排列', value: '3' },
  { text: '拜访时间倒序排列', value: '4' },
  { text: '创建时间正序排列', value: '5' },
  { text: '创建时间倒序排列', value: '6' },
]

export const noFilters = () => ({
  /** The codes of the ticked segments. */
  segments: [] as string[],
  dealerClassify: '',
  /** When the customer was entered, and when it was visited. */
  time1: recentDays(''),
  time2: recentDays(''),
})
export type CustomerFilters = ReturnType<typeof noFilters>

export const isNarrowed = ({ segments, dealerClassify, time1, time2 }: CustomerFilters) =>
  Boolean(segments.length || dealerClassify || time1.choice || time2.choice)

/** The rep's customers as a list or on the map, under one search, sort and filter. */
export function useRegister() {
  const { query, onShow } = usePage()
  const choice = useKept('choice', { dataKey: query.dataKey ?? '', sorting: '', filters: noFilters() })
  const { mapshow: showsMap } = toRefs(useKept('view', { mapshow: false }))
  const segments = useRecord(() => readSegments())
  const position = shallowRef<Point>()
  const grid = shallowRef<GridArea[]>()

  const place = () => ({ longitude: position.value?.longitude ?? '', latitude: position.value?.latitude ?? '' })
  function question() {
    const { dataKey, sorting, filters } = choice
    const codes = segments.data.value?.map(({ path_subnumber }) => String(path_subnumber))
    return {
      dataKey,
      sorting,
      // In their own order, once that is known.
      dealerSubType: (codes?.filter(code => filters.segments.includes(code)) ?? filters.segments).join(','),
      dealerClassify: filters.dealerClassify,
      time1: filters.time1,
      time2: filters.time2,
    }
  }
  function fieldsOf({ time1, time2, ...fields }: ReturnType<typeof question>, today?: string) {
    const [startTime, endTime] = timesOf(time1, today)
    const [startTime1, endTime1] = timesOf(time2, today)
    return { ...fields, startTime, endTime, startTime1, endTime1, ...place() }
  }

  const list = usePagedList({
    filters: choice,
    question,
    load: (asked, page, limit, today) => readCustomerPage(fieldsOf(asked, today), page, limit),
    idOf: row => row.dealerId,
    lazy: true,
  })
  const onMap = useRecord(() => readMapCustomers(fieldsOf(question())), { lazy: true })

  /** Reads what is on the screen. The other one is read once it shows: thousands of rows may come for the map. */
  function read({ keepRows = false } = {}) {
    if (!showsMap.value) return void (keepRows ? list.restartKeepingRows() : list.restart())
    if (!keepRows) onMap.data.value = undefined
    void onMap.reload()
  }

  function toggleMap() {
    showsMap.value = !showsMap.value
    read({ keepRows: !showsMap.value })
  }

  // The register works without a position; what was asked by distance before it came has no meaning.
  void getPosition().then(
    found => {
      position.value = found
      if (showsMap.value || list.question.value?.sorting === byDistance) read()
    },
    () => {},
  )
  watch([showsMap, position], async () => {
    if (showsMap.value && position.value && !grid.value) grid.value = await quietly(readGridAreas())
  })
  onShow(() => read({ keepRows: true }))

  return { choice, segments, position, grid, showsMap, list, onMap, search: () => read(), toggleMap }
}
