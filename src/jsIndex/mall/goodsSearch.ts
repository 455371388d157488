/*
 * Keeps what the user asks of the mall, that is class, filter, keyword and the switch for
 * affordable goods, in one kept object from which the paged list draws its question. The functions
 * handed out change that object first and then restart the list, so the new question is the one
 * that gets loaded.
 */
import { computed, toRefs, watch } from 'vue'
import { useKept } from '@/common/forms/draft'
import { useAction } from '@/common/records/action'
import { sameCode } from '@/common/values/codes'
import { usePagedList } from '@/common/records/pagedList'
import type { LoadedRecord } from '@/common/records/record'
import { platforms, searchGoods, sortOrders, type GoodsClass } from '../goods/calls'
import { noFilter, type GoodsFilter } from './filter'

const allGoods: GoodsClass = { pClassName: '推荐' }
/** They stand there until the classes have come, and list all goods. */
const placeholders = ['食品', '运动', '服饰', '数码', '电器', '日用'].map((pClassName): GoodsClass => ({ pClassName }))

/**
 * The mall's goods by class, filter and keyword, which survive a reload.
 *
 * @param points the user's balance
 */
export function useGoodsSearch(points: LoadedRecord<number>, classes: LoadedRecord<GoodsClass[]>) {
  const tabs = computed(() => [allGoods, ...(classes.data.value ?? placeholders)])
  const asked = useKept('goods', {
    goodsClass: allGoods,
    filter: noFilter,
    /** Only what the balance affords. */
    convertible: false,
    keyword: '',
  })
  const { filter, convertible, keyword } = toRefs(asked)
  // A kept class whose name is not among the tabs gives -1 from findIndex, which becomes 0, the
  // tab for all goods.
  const current = computed(() =>
    Math.max(
      0,
      tabs.value.findIndex(({ pClassName }) => pClassName === asked.goodsClass.pClassName),
    ),
  )
  // A placeholder has no pGcId and lists all goods. Once the real classes come, one of the same
  // name would be marked as current over goods of every class, so the choice goes back to the
  // first tab.
  watch(classes.data, () => {
    if (asked.goodsClass.pGcId === undefined) asked.goodsClass = allGoods
  })

  const list = usePagedList({
    filters: asked,
    question: () => ({
      key: asked.keyword,
      price: [asked.filter.from, asked.filter.to] as [number | string, number | string],
      goodsClass: asked.goodsClass.pGcId,
      sort: sortOrders[asked.filter.order].sort,
    }),
    load: (question, pageNo, pageSize) => searchGoods({ goodsPlatform: platforms.mall, ...question, pageNo, pageSize }),
    idOf: ({ goodsId }) => goodsId,
  })
  const search = () => void list.restartKeepingRows()

  function setRange(isConvertible: boolean, to: number) {
    convertible.value = isConvertible
    // The sort order stays, only the range changes: a balance of 500 gives 0 to 500. A new object
    // is set, which leaves the shared noFilter as it is.
    filter.value = { ...filter.value, from: 0, to }
    search()
  }

  const action = useAction()
  function toggleConvertible() {
    if (convertible.value) return setRange(false, 99999)
    const known = points.data.value
    return action.read({
      // A balance already loaded is used at once and without an overlay; otherwise it is read
      // first, and no balance at all counts as 0.
      load: async () => known ?? (await points.read()) ?? 0,
      overlay: known === undefined ? '加载中' : undefined,
      then: balance => setRange(true, balance),
    })
  }

  return {
    list,
    tabs,
    current,
    filter,
    convertible,
    keyword,
    pickClass(at: number) {
      asked.goodsClass = tabs.value[at]
      search()
    },
    confirmFilter(edited: GoodsFilter) {
      // The switch stays on only while the upper limit is the balance: with 500 points, confirming
      // a limit of 300 turns it off.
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
