import { computed } from 'vue'
import { usePage } from '@/app/page'
import { useRecord } from '@/common/records/record'
import { companyId, userType } from '@/common/session/recyclingAccount'
import { readTypeNames } from '../intake/calls'
import { typeToAdd } from '../intake/handOvers'
import type { OutOrderHeader } from '../orders/records'
import { clearSelection } from '../stock/selection'
import { readOrderGoods, readTransferPointOrder } from '../transferReceipt/calls'
import { expectedTotals } from './goods'
import { transferPointView, type TransferPointOrderQuery } from './rules'

/** The three reads of a transfer point's order. Only the order itself changes, so only it is read at every show. */
export function useTransferPointOrder() {
  const { query, onShow, onHide } = usePage<TransferPointOrderQuery>()
  const outId = query.outId ?? ''
  const viewOf = (order: OutOrderHeader) => transferPointView(order, query.ywjl, companyId(), userType())
  let scan = false

  async function readDetail() {
    const detail = outId ? await readTransferPointOrder(outId, scan) : undefined
    if (detail && viewOf(detail.order).scan) scan = true
    return detail
  }

  const types = useRecord(readTypeNames)
  const rows = useRecord(async () => (outId ? readOrderGoods(outId) : []))
  const record = useRecord(readDetail, { reloadOnShow: true })
  const expected = computed(() => rows.data.value && expectedTotals(rows.data.value))

  onShow(typeToAdd.clear)
  onHide(clearSelection)

  return { outId, query, viewOf, record, rows, types, expected }
}

export type TransferPointOrderPage = ReturnType<typeof useTransferPointOrder>
