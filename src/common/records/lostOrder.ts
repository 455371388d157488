import { computed, ref } from 'vue'
import { usePage } from '@/app/page'
import type { PagePath } from '@/app/registry'
import type { DialogOptions } from '@/app/ui'
import type { Change } from './action'
import { Missing } from '../requests/failure'
import { accepted } from '../requests/reply'
import { useKept } from '../forms/draft'
import { unansweredValue } from '../navigation/userStorage'
import { forgetTries, type ChangedRecord } from './recordChange'

export const lostOrderText = '网络异常，请先查看订单是否已生成'

type List = [name: string, page: PagePath, texts?: typeof orderTexts]

const orderTexts = { lost: lostOrderText, maybeMade: '上一笔订单可能已生成' }

const lists = {
  sold: ['卖旧订单', '/recycle/pages/batterySale/viewAllSaleList'],
  bought: ['收旧订单', '/recycle/pages/batterRecycle/viewAllList'],
  transfers: ['转运单', '/recycle/pages/transAcc/transAcc'],
  stock: ['出入库明细', '/recycle/pages/oldBatLibraryNew/warehousingRecord'],
  library: [
    '旧电库',
    '/recycle/pages/oldBatLibraryNew/oldBatLibraryNew',
    { lost: '网络异常，请先查看旧电库', maybeMade: '上一只旧电可能已入库' },
  ],
  recycler: ['回收订单', '/recycle/pages/tabBar/recycleOrder/recycleOrder'],
  exchanges: ['兑换记录', '/jsIndex/pages/integral/list'],
  prizes: ['抽奖订单', '/jsIndex/pages/integral/list'],
  reports: ['报备单列表', '/recycle/pages/ReportOrder/ReportOrderList'],
  factoryReports: ['报备明细', '/recycle/pages/ReportOrder/ReportDetail'],
} satisfies Record<string, List>

/**
 * A new order whose answer was lost can't be looked up, so its page offers the list that would show it, also after a
 * reload or when the user has left it. `LostOrderNotice.vue` shows the offer.
 *
 *   const lost = useLostOrder('bought')
 *   action.run({ ...lost.watching(addCollectionOrder(order)), … })
 *
 * @param form for a page that sends the order of a form beneath it: that form warns too
 * @param listQuery for a list that shows the order only when it is told where to look
 */
export function useLostOrder(
  list: keyof typeof lists,
  form?: PagePath,
  listQuery?: () => Record<string, string | number>,
) {
  const { page, openPage, onShow, onClose } = usePage()
  const [listName, listPage, texts = orderTexts]: List = lists[list]
  // One page can write orders of two kinds.
  const kept = unansweredValue<boolean>(`lost order ${list} ${form ?? `/${page.path}`}`)
  const unanswered = ref(Boolean(kept.get()))
  const sending = ref(false)

  const mark = (isUnanswered: boolean) => kept.set((unanswered.value = isUnanswered) || undefined)
  onShow(() => mark(unanswered.value || Boolean(kept.get())))
  // Who leaves without a look at the list may come back and enter the order again.
  const look = useKept(`look at ${listName}`, { isDone: false, record: '' as ChangedRecord['name'] })
  onClose(() => {
    if (!look.isDone) return
    kept.remove()
    // The next order may be just like this one.
    forgetTries({ name: look.record })
  })

  function watching<Data>(change: Change<Data>): Change<Data> {
    async function send(now?: unknown) {
      const before = unanswered.value
      // Set beforehand: a reload loses the answer too.
      mark(true)
      sending.value = true
      // What the user has seen in the list by now tells nothing of this order.
      Object.assign(look, { isDone: false, record: change.record?.name ?? '' })
      try {
        const reply = await change.send(now)
        // A refused repeat says nothing about the first try.
        mark(before && !accepted(reply))
        return reply
      } catch (error) {
        // Without an own id nothing went out.
        if (error instanceof Missing) mark(before)
        throw error
      } finally {
        sending.value = false
      }
    }
    return { ...change, send, maybeDone: texts.lost }
  }

  const isLost = computed(() => unanswered.value && !sending.value)

  return {
    isLost,
    text: texts.lost,
    listName,
    openList() {
      look.isDone = true
      openPage(listPage, listQuery?.())
    },
    watching,
    /** What is asked before the order goes out. After a lost answer it warns that this may be a second one. */
    question(asked?: string | DialogOptions): string | DialogOptions | undefined {
      if (!isLost.value) return asked
      const { text, ...rest } = typeof asked === 'string' ? { text: asked } : (asked ?? {})
      return {
        ...rest,
        text: text ? `${texts.maybeMade}，再次提交可能重复\n${text}` : `${texts.maybeMade}，确认再次提交？`,
      }
    },
    /** For a page that goes on to another order. */
    forget: () => mark(false),
  }
}

export type LostOrder = ReturnType<typeof useLostOrder>
