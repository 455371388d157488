import { computed, shallowRef } from 'vue'
import { usePage } from '@/app/page'
import { showChoice, showToast } from '@/app/ui'
import { useAction } from '@/common/records/action'
import { sameSession } from '@/common/session/current'
import { userValue } from '@/common/navigation/userStorage'
import { hasBarcode } from '@/common/trade/batteryCode'
import type { SfaOrderLine } from '../orders/records'
import { saveBarcode } from './calls'
import { deliveredCodes, restorable, type PendingRow } from './rules'

const codesOf = (rows: PendingRow[] | undefined) => JSON.stringify(rows?.map(row => row.barcode))

/**
 * The scanned batteries of an order. While they differ from what the backend keeps, the phone keeps them as a draft:
 * over a reload, and past the page's end until they are saved or given up.
 */
export function usePendingRows(orderId: string) {
  const draft = userValue<PendingRow[]>(`draft delivery ${orderId}`)
  const rows = shallowRef<PendingRow[]>([])
  let saved: PendingRow[] = []
  const isChanged = () => codesOf(rows.value) !== codesOf(saved)

  function set(next: PendingRow[]) {
    rows.value = next
    draft.set(isChanged() ? next : undefined)
  }

  function restore(lines: SfaOrderLine[], onServer: PendingRow[]) {
    saved = restorable(lines, onServer)
    const kept = draft.get()
    if (!kept) return set(saved)
    // A delivery may have gone through without its answer.
    const delivered = deliveredCodes(lines)
    const waiting = kept.filter(row => !hasBarcode(delivered, row.barcode))
    if (waiting.length < kept.length) showToast(`上次扫描的${kept.length - waiting.length}只电池已配送`)
    set(restorable(lines, waiting))
  }

  /** Runs when the page has gone. The back key gives no answer, and the draft stays. */
  async function offerToSave(left: PendingRow[]) {
    const saves = await showChoice('是否保存已扫码条码？')
    if (saves === false) draft.remove()
    if (!saves) return
    await useAction().run({
      ...saveBarcode(orderId, left),
      maybeDone: '网络异常，已扫条码暂存在本机',
      refused: () => showToast('保存失败'),
      then() {
        showToast('保存成功')
        // The page may be open again, with further scans.
        if (codesOf(draft.get()) === codesOf(left)) draft.remove()
      },
    })
  }

  const { page, onClose } = usePage()
  const isSameSession = sameSession()
  onClose(() => void (!page.finished && isSameSession() && isChanged() && offerToSave(rows.value)))

  return {
    rows: computed(() => rows.value),
    restore,
    add: (row: PendingRow) => set([...rows.value, row]),
    remove: (row: PendingRow) => set(rows.value.filter(other => other.barcode !== row.barcode)),
    /** The rows are delivered. */
    forget: draft.remove,
  }
}
