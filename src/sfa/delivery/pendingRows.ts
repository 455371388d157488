import { computed, shallowRef } from 'vue'
import { usePage } from '@/app/page'
import { showChoice, showToast } from '@/app/ui'
import { useAction } from '@/common/records/action'
import { sameSession } from '@/common/session/current'
import { userValue } from '@/common/navigation/userStorage'
import { hasBarcode, sameBarcode } from '@/common/trade/batteryCode'
import type { SfaOrderLine } from '../orders/records'
import { saveScans } from './calls'
import { deliveredCodes, isPending, restorable, withEdits, type PendingRow, type ScanEdits } from './rules'

const noEdits: ScanEdits = { added: [], removed: [] }

/**
 * The scanned batteries of an order: those that the backend keeps, and over them what this phone has added and removed.
 * That is a draft, which outlives a reload, and the page's end until it is saved or given up.
 */
export function usePendingRows(orderId: string) {
  const draft = userValue<ScanEdits>(`scans of order ${orderId}`)
  const edits = shallowRef(draft.get() ?? noEdits)
  const saved = shallowRef<PendingRow[]>([])
  const rows = computed(() => withEdits(saved.value, edits.value))
  let lines: SfaOrderLine[] = []
  /** The order has been read, and no delivery of them has gone out since without an answer. */
  let isKnown = false

  const isChanged = () => edits.value.added.length + edits.value.removed.length > 0

  function edit(changed: ScanEdits) {
    edits.value = changed
    draft.set(isChanged() ? changed : undefined)
  }

  /** @param onServer nothing where the backend refused to tell: what was removed from it counts later */
  function restore(orderGoods: SfaOrderLine[], onServer?: PendingRow[]) {
    lines = orderGoods
    isKnown = true
    const { added, removed } = edits.value
    // A delivery may have gone through without its answer.
    const delivered = deliveredCodes(lines)
    const gone = withEdits(saved.value, edits.value).filter(row => hasBarcode(delivered, row.barcode)).length
    if (gone) showToast(`上次扫描的${gone}只电池已配送`)
    saved.value = restorable(lines, onServer ?? [])
    edit({
      added: restorable(lines, added),
      removed: onServer ? removed.filter(code => isPending(saved.value, code)) : removed,
    })
  }

  function add(row: PendingRow) {
    const { added, removed } = edits.value
    const left = removed.filter(code => !sameBarcode(code, row.barcode))
    edit({ added: left.length < removed.length ? added : [...added, row], removed: left })
  }

  function remove({ barcode }: PendingRow) {
    const { added, removed } = edits.value
    edit({
      added: added.filter(row => !sameBarcode(row.barcode, barcode)),
      removed: isPending(saved.value, barcode) ? [...removed, barcode] : removed,
    })
  }

  /** Runs when the page has gone. The back key gives no answer, and the draft stays. */
  async function offerToSave() {
    const left = edits.value
    const saves = await showChoice('是否保存已扫码条码？')
    if (saves === false) draft.remove()
    if (!saves) return
    await useAction().run({
      ...saveScans(orderId, lines, left),
      maybeDone: '网络异常，已扫条码暂存在本机',
      refused: () => showToast('保存失败'),
      done: '保存成功',
      then() {
        // The page may be open again, with further scans.
        if (JSON.stringify(draft.get()) === JSON.stringify(left)) draft.remove()
      },
    })
  }

  const { page, onClose } = usePage()
  const isSameSession = sameSession()
  // Until the order is read, the scans stay on this phone: they may be delivered, and what colleagues have saved for it
  // could not be told from what is.
  onClose(() => void (!page.finished && isKnown && isSameSession() && isChanged() && offerToSave()))

  return {
    rows,
    restore,
    add,
    remove,
    /** Follows a delivery of the rows until its answer. */
    async follow<Answer>(delivery: Promise<Answer>) {
      isKnown = false
      const answer = await delivery
      isKnown = true
      return answer
    },
    /** The rows are delivered. */
    forget: () => edit(noEdits),
  }
}
