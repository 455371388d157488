import { computed, ref, shallowRef, watch } from 'vue'
import { useAction } from '@/common/records/action'
import { sameCode } from '@/common/values/codes'
import { usePagedList } from '@/common/records/pagedList'
import type { LoadedRecord } from '@/common/records/record'
import { platforms, searchIntegralGoodsInSolr, sortOrders, type GoodsClass } from '../goods/calls'
import { noFilter, type GoodsFilter } from './filter'

/** They stand there until the classes have come, and list all goods. */
const placeholders = ['食品', '运动', '服饰', '数码', '电器', '日用'].map((pClassName): GoodsClass => ({ pClassName }))

/**
 * The mall's goods by class, filter and keyword.
 *
 * @param points the user's balance
 */
export function useGoodsSearch(points: LoadedRecord<number>, classes: LoadedRecord<GoodsClass[]>) {
  const tabList = computed(() => [{ pClassName: '推荐' }, ...(classes.data.value ?? placeholders)] as GoodsClass[])
  const current = ref(0)
  watch(classes.data, () => (current.value = 0))

  const filter = shallowRef(noFilter)
  /** Only what the balance affords. */
  const convertible = ref(false)
  const keyword = ref('')

  const list = usePagedList({
    filters: { current, filter, convertible, keyword },
    question: () => ({
      key: keyword.value,
      price: [filter.value.from, filter.value.to] as [number | string, number | string],
      goodsClass: tabList.value[current.value]?.pGcId,
      sort: sortOrders[filter.value.order].sort,
    }),
    load: (question, pageNo, pageSize) =>
      searchIntegralGoodsInSolr({ goodsPlatform: platforms.mall, ...question, pageNo, pageSize }),
    idOf: ({ goodsId }) => goodsId,
  })
  const search = () => void list.restartKeepingRows()

  function setRange(isConvertible: boolean, to: number) {
    convertible.value = isConvertible
    filter.value = { ...filter.value, from: 0, to }
    search()
  }

  const action = useAction()
  function toggleConvertible() {
    if (convertible.value) return setRange(false, 99999)
    const known = points.data.value
    return action.read({
      load: async () => known ?? (await points.read()) ?? 0,
      overlay: known === undefined ? '加载中' : undefined,
      then: balance => setRange(true, balance),
    })
  }

  return {
    list,
    tabList,
    current,
    filter,
    convertible,
    keyword,
    pickClass(at: number) {
      current.value = at
      search()
    },
    confirmFilter(edited: GoodsFilter) {
      if (!sameCode(edited.to, points.data.value)) convertible.value = false
      filter.value = edited
      search()
    },
    toggleConvertible,
    find(text: string) {
      keyword.value = text
      search()
    },
  }
}
