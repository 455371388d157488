import { computed } from 'vue'
import { sameCode } from '@/common/values/codes'
import { auditArr, type RepairOrderLine, type UnsentTests } from '../repairs/records'
import { currentViewer } from './rules'

/** What the user has entered for this order and not sent yet; what belongs to another order or user is not shown. */
export function useUnsent(orderNo: string) {
  const userId = String(currentViewer().userId ?? '')
  const work = computed<UnsentTests>(() => {
    const kept = auditArr.get()
    return kept?.orderNo === orderNo && kept.userId === userId ? kept : { orderNo, userId, lines: [] }
  })
  const change = (fields: Partial<UnsentTests>) => auditArr.set({ ...work.value, ...fields })

  return {
    work,
    change,
    putLine(line: RepairOrderLine) {
      const isSame = (other: RepairOrderLine) => sameCode(other.goodsBarCode, line.goodsBarCode)
      const { lines } = work.value
      change({ lines: lines.some(isSame) ? lines.map(other => (isSame(other) ? line : other)) : [...lines, line] })
    },
    clear: () => void (work.value === auditArr.get() && auditArr.clear()),
  }
}

export type Unsent = ReturnType<typeof useUnsent>
