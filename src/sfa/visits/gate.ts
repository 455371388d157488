import { usePage } from '@/app/page'
import { showDialog } from '@/app/ui'
import { useAction } from '@/common/records/action'
import { readOpenVisits } from './calls'

/** A rep has one visit at a time: `start` runs only when none is open, otherwise the open one is offered. */
export function useVisitGate(start: () => void) {
  const { openPage } = usePage()
  const action = useAction()
  return () =>
    action.read({
      load: readOpenVisits,
      overlay: '加载中',
      async then([open]) {
        if (!open) return start()
        const finishes = await showDialog({
          title: '提示',
          text: '您有有未完成的拜访记录，请完成该拜访记录后再创建新的拜访记录。',
          confirmText: '完成拜访',
        })
        if (finishes) openPage('/sfa/pages/customerVisit/clientVisit', { id: open.dealerId })
      },
    })
}
