import { usePage } from '@/app/page'
import { withQuery } from '@/app/registry'
import { showChoice, showDialog, showToast } from '@/app/ui'
import { useAction } from '@/common/records/action'
import { scanCode } from '@/platform/scanner'
import type { GoodsRecord } from '../warehouse/goods'
import { accept, clearRun, scannedIds } from './run'
import { checkScan, type ScanOutcome, type ScanRules } from './scanCheck'

/** How a scanning place differs from the usual, which opens the page of what it has accepted. */
interface ScanPlace extends ScanRules {
  /** `isOnOrder` is false for a battery that the user has agreed to store all the same. */
  onBattery?(battery: GoodsRecord, isOnOrder: boolean): unknown
  onPallet?(code: string, batteries: GoodsRecord[]): unknown
}

const countsPage = '/recycle/pages/transAcc/ScanCodeStorage'

/** The scan buttons of a storage run. A page with further actions passes its own, so that one runs at a time. */
export function useStorageScan(action = useAction()) {
  const { page, query, openPage, leaveTo } = usePage<{ counted: string }>()
  /** The run's counts lie beneath: "扫码完成" goes back to them. */
  const counted = `/${page.path}` === countsPage || query.counted ? { counted: true } : undefined

  const openBattery = (toId: string, { goodsId, goodsHsNo }: GoodsRecord) =>
    openPage('/recycle/pages/oldBatLibrary/batDetails', { goodsId, goodsHsNo, toId, ...counted })

  async function take(outcome: ScanOutcome, toId: string, { onBattery, onPallet }: ScanPlace) {
    if (outcome.kind === 'refused') return showToast(outcome.text)
    if (outcome.kind === 'pallet') {
      const { code, batteries } = outcome
      accept(toId, batteries, code)
      if (onPallet) return onPallet(code, batteries)
      return openPage('/recycle/pages/oldBatLibrary/tpList', { tpNum: code, toId, ...counted })
    }
    const isOnOrder = outcome.kind === 'battery'
    if (!isOnOrder && !(await showDialog('该电池不属入此转运单,是否入库？'))) return
    accept(toId, [outcome.battery])
    return onBattery ? onBattery(outcome.battery, isOnOrder) : openBattery(toId, outcome.battery)
  }

  /** Scans once into the run of this order. */
  async function scan(toId: string, place: ScanPlace = {}) {
    const found = await scanCode()
    if (!found) return
    await action.read({
      overlay: '查询中',
      load: () => checkScan(found.text, toId, place),
      then: outcome => take(outcome, toId, place),
    })
  }

  const finish = (toId: string) => (counted ? leaveTo(withQuery(countsPage, { toId })) : openPage(countsPage, { toId }))

  /** Begins a run with its first scan, or goes on from what an interrupted one of this order has counted. */
  async function start(toId: string) {
    if (scannedIds(toId).length) {
      const goesOn = await showChoice({ text: '继续上次扫码？', confirmText: '继续', cancelText: '重新扫码' })
      if (goesOn === undefined) return
      if (goesOn) return finish(toId)
    }
    clearRun(toId)
    return scan(toId)
  }

  return { running: action.running, scan, openBattery, start, finish }
}
