import { toRefs } from 'vue'
import { usePage } from '@/app/page'
import { useKept } from '@/common/forms/draft'
import { batteryCodeFromQuery } from '@/common/trade/batteryCode'
import { scanBatteryCode } from '@/common/trade/batteryScan'
import { usePagedList } from '@/common/records/pagedList'
import { readOrders, type OrderOwner, type OrderQuery } from './calls'
import { lastWindow, orderMonthWindow } from './monthWindows'
import { orderStates } from './records'

export const orderTabs: { title: string; orderStatus: OrderQuery['orderStatus'] }[] = [
  { title: '全部', orderStatus: '' },
  { title: '待发货', orderStatus: orderStates.toShip },
  { title: '已完成', orderStatus: orderStates.complete },
  { title: '已关闭', orderStatus: orderStates.closed },
]

interface Options {
  owner(): OrderOwner
  firstKeyword?: string
  firstTab?: number
  reloadOnShow?: boolean
}

/** Orders by tab and keyword. Its pages are the months of the last year; a search covers all dates at once. */
export function useOrderList({ owner, firstKeyword = '', firstTab = 0, reloadOnShow }: Options) {
  const filters = useKept('filters', { orderKeyWord: firstKeyword, selIndex: firstTab in orderTabs ? firstTab : 0 })
  const { orderKeyWord: keyword, selIndex: tab } = toRefs(filters)
  // Older months count from the same day as the first, or a list that stays open over midnight would repeat one.
  let today = new Date()

  const paged = usePagedList({
    filters,
    question: () => ({ orderKeyWord: keyword.value, orderStatus: orderTabs[tab.value].orderStatus }),
    async load(question, month) {
      if (question.orderKeyWord) return { rows: await readOrders(owner(), question), hasMore: false }
      if (month === 1) today = new Date()
      const rows = await readOrders(owner(), { ...question, ...orderMonthWindow(month, today) })
      return { rows, hasMore: month < lastWindow }
    },
    lazy: reloadOnShow,
  })

  /** Back to the first month, with what the search box holds by now. */
  const refresh = () => (paged.question.value?.orderKeyWord === keyword.value ? paged.refresh() : paged.restart())

  function selectTab(index: number) {
    tab.value = index
    void paged.restart()
  }

  let scanning = false
  async function scan() {
    if (scanning) return
    scanning = true
    const code = await scanBatteryCode(batteryCodeFromQuery).finally(() => (scanning = false))
    if (code === undefined) return
    keyword.value = code
    void paged.restart()
  }

  if (reloadOnShow) usePage().onShow(() => void (scanning || refresh()))

  return { list: { ...paged, refresh }, keyword, tab, selectTab, scan }
}

export type OrderList = ReturnType<typeof useOrderList>
