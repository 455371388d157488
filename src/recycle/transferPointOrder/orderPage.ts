import { computed } from 'vue'
import { usePage } from '@/app/page'
import { useRecord } from '@/common/records/record'
import { companyId, userType } from '@/common/session/recyclingAccount'
import { readTypeNames } from '../intake/calls'
import { addType } from '../intake/handOvers'
import type { OutOrderHeader } from '../orders/records'
import { clearSelection } from '../stock/selection'
import { readOrderGoodInfo, readOrderGoods } from '../transferReceipt/calls'
import { expectedTotals } from './goods'
import { orderDetView, type OrderDetQuery } from './rules'

/** The three reads of a transfer point's order. Only the order itself changes, so only it is read at every show. */
export function useTransferPointOrder() {
  const { query, onShow, onHide } = usePage<OrderDetQuery>()
  const outId = query.outId ?? ''
  const viewOf = (order: OutOrderHeader) => orderDetView(order, query.ywjl, companyId(), userType())
  let scan = false

  async function getInfo() {
    const info = outId ? await readOrderGoodInfo(outId, scan) : undefined
    if (info && viewOf(info.order).scan) scan = true
    return info
  }

  const types = useRecord(readTypeNames)
  const rows = useRecord(async () => (outId ? readOrderGoods(outId) : []))
  const record = useRecord(getInfo, { reloadOnShow: true })
  const expected = computed(() => rows.data.value && expectedTotals(rows.data.value))

  onShow(addType.clear)
  onHide(clearSelection)

  return { outId, query, viewOf, record, rows, types, expected }
}

export type TransferPointOrderPage = ReturnType<typeof useTransferPointOrder>
