import { computed, watch } from 'vue'
import { usePage } from '@/app/page'
import type { PagePath } from '@/app/registry'
import { useKeptValue } from '../forms/draft'
import { unreadRecord, type Change } from './recordChange'
import { isUnanswered, notesOf } from './tries'

type List = [name: string, page: PagePath, lost?: string]

const lostOrderText = '网络异常，请先查看订单是否已生成'

const lists = {
  sold: ['卖旧订单', '/recycle/pages/batterySale/viewAllSaleList'],
  bought: ['收旧订单', '/recycle/pages/batterRecycle/viewAllList'],
  transfers: ['转运单', '/recycle/pages/transAcc/transAcc'],
  stock: ['出入库明细', '/recycle/pages/oldBatLibraryNew/warehousingRecord'],
  library: ['旧电库', '/recycle/pages/oldBatLibraryNew/oldBatLibraryNew', '网络异常，请先查看旧电库'],
  recycler: ['回收订单', '/recycle/pages/tabBar/recycleOrder/recycleOrder'],
  exchanges: ['兑换记录', '/jsIndex/pages/integral/list'],
  prizes: ['抽奖订单', '/jsIndex/pages/integral/list'],
  reports: ['报备单列表', '/recycle/pages/ReportOrder/ReportOrderList'],
  purchases: ['订单', '/sfa/pages/orderTrack/orderTrackList'],
  factoryReports: ['报备明细', '/recycle/pages/ReportOrder/ReportDetail'],
} satisfies Record<string, List>

type Lists = keyof typeof lists
const nameOf = (list: Lists) => `new order among ${list}`

/** For a change that makes an order which nothing but this list would show: its record, and what is said without an answer. */
export function orderIn(list: Lists): Pick<Change, 'record' | 'maybeDone'> {
  const [, , lost = lostOrderText]: List = lists[list]
  return { record: unreadRecord(nameOf(list)), maybeDone: lost }
}

/**
 * Whether an order has gone out without an answer, from whatever page: its forms offer the list that would show it, also
 * after a reload. `LostOrderNotice.vue` shows the offer.
 *
 *   const lost = useLostOrder('bought')
 *   action.run({ ...addCollectionOrder(order), … }) // with `...orderIn('bought')` in `calls.ts`
 *
 * @param query for a list that shows the order only when it is told where to look
 * @param record names the order's record, where the list can be read
 */
export function useLostOrder(list: Lists, query?: () => Record<string, string | number>, record = () => nameOf(list)) {
  const { openPage, onClose } = usePage()
  const [listName, listPage, lost = lostOrderText]: List = lists[list]
  const isLost = computed(() => isUnanswered(record()))
  // Who leaves without a look at the list may come back and enter the order again.
  const look = useKeptValue<'' | 'early' | 'done'>(`look at ${listName}`, '')
  // What was seen there tells nothing of an order that has gone out since.
  watch(isLost, () => (look.value = ''), { flush: 'sync' })
  onClose(() => {
    const notes = notesOf(record())
    // The next order may be just like this one, which a slow backend may still make after an early look.
    if (look.value === 'early') notes.setApart()
    if (look.value === 'done') notes.forget()
  })

  return {
    isLost,
    text: lost,
    listName,
    openList() {
      look.value = notesOf(record()).tries?.isSlow ? 'early' : 'done'
      openPage(listPage, query?.())
    },
  }
}

export type LostOrder = ReturnType<typeof useLostOrder>
