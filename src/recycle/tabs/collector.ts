import { usePage } from '@/app/page'
import { useAction } from '@/common/records/action'
import { useRecord } from '@/common/records/record'
import { formChoice, intakeGoesOn, scannedBattery } from '../intake/handOvers'
import { ownPrices } from '../prices/handOvers'
import { clearPicks } from '../stock/selection'
import { readRecoveryTotals, type RecoveryTotals } from './calls'

/** The collector's totals, and what its tab does each time it shows. */
export function useCollector() {
  const { onShow, openPage } = usePage()
  const action = useAction()

  let isFresh = false
  let latest = 0
  const totals = useRecord(
    async () => {
      const mine = ++latest
      isFresh = false
      const info = await readRecoveryTotals()
      if (mine === latest) isFresh = true
      return info
    },
    { reloadOnShow: true },
  )

  const open = () => openPage('/recycle/pages/batchRecovery/chooseRecyclers', { supplierType: true })

  onShow(first => {
    formChoice.clear()
    scannedBattery.clear()
    clearPicks()
    if (first && intakeGoesOn.take()) open()
  })

  function openEditor({ priceType, priceList }: RecoveryTotals = {}) {
    ownPrices.set({ priceType, priceList })
    openPage('/recycle/pages/batterRecycle/modifyRule')
  }

  /** Prices from before the editor's last save would show there as if that save had failed. */
  function editPrices() {
    if (isFresh) openEditor(totals.data.value)
    else void action.read({ overlay: '加载中', load: totals.read, then: openEditor })
  }

  return { totals, open, editPrices }
}
