import type { Action, Change } from '@/common/records/action'
import { quietly } from '@/common/requests/quietly'
import { confirmOrder } from './calls'

const words = {
  refuse: { question: '确认拒单吗', done: '拒单成功' },
  void: { question: '确认作废吗', done: '作废成功' },
}

/**
 * Refuses or voids an order as every list and detail does: ask, send, tell, then read anew.
 *
 * @param about names the order where others stand beside it
 */
export function endOrder(
  action: Action,
  how: keyof typeof words,
  change: Change,
  reload: () => Promise<unknown>,
  about = '提示',
) {
  return action.run({
    ...change,
    ask: { title: about, text: words[how].question },
    overlay: '提交中',
    reload: () => quietly(reload()),
    done: words[how].done,
    then: () => reload(),
  })
}

/** The seller's "确认" on a detail, which then closes. */
export function confirmReceived(action: Action, outId: string) {
  return action.run({
    ...confirmOrder(outId),
    ask: '是否确认出库',
    overlay: '提交中',
    done: '确认成功',
    leaves: 1500,
  })
}
