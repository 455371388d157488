import { usePage } from '@/app/page'
import { useDraft } from '@/common/forms/draft'
import { unsentTests, type RepairOrder, type UnsentTest } from '../repairs/records'

/** What was entered for an order and is not sent yet. */
export interface Unsent {
  lines: UnsentTest[]
  /** The engineer's decision about the return to the factory, and the reason typed for a failed audit. */
  isRecovery?: RepairOrder['isRecovery']
  reason?: string
}

/** For the order's page; the batteries' pages hand their tests back to it. */
export function useUnsent() {
  const { onOpen, onShow } = usePage()
  const unsent = useDraft<Unsent>('order', { lines: [] })
  onOpen(unsentTests.clear)
  onShow(() => (unsent.lines = unsentTests.take() ?? unsent.lines))
  return unsent
}
