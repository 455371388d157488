import { showToast } from '@/app/ui'
import { useRecord } from '@/common/records/record'
import { sideRead } from '@/common/records/sideRead'
import { readMaster } from '@/common/trade/masterRecord'
import { isOutside, type VisitCustomer } from './records'

/**
 * The master record of a visited customer, which another backend has: a visit begins without it. What is stored waits
 * for it, or goes out without what only it would tell. A customer outside the network has none.
 */
export function useMaster({ user_id }: VisitCustomer, origin: unknown) {
  const record = useRecord(async () => (isOutside(origin) ? undefined : readMaster(String(user_id))))
  const side = sideRead(record, '客户档案', () => user_id)
  return {
    data: record.data,
    notice: side.notice,
    /** Whether all is known that there is to know. */
    isKnown: () => ['ready', 'empty'].includes(record.state.value),
    /** Before anything is stored; tells what is missing. */
    isSettled() {
      const problem = side.problem()
      if (problem) showToast(problem)
      return !problem
    },
  }
}
