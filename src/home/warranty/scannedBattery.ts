import { computed, ref, watch } from 'vue'
import { usePage } from '@/app/page'
import { showToast } from '@/app/ui'
import { isOneOf, sameCode } from '@/common/values/codes'
import { useRecord } from '@/common/records/record'
import { useRecordFor } from '@/common/records/recordFor'
import { brokenText, Refusal } from '@/common/requests/reply'
import { sessionUser } from '@/common/session/current'
import { checkGoodsBarCode } from '@/home/warranty/calls'
import { hasManual, readScannedBattery, unknownBattery, unreadBattery } from './calls'
import type { WarrantyCard } from './records'

/**
 * The battery behind a scanned code, read anew at every show since its card may be issued in the meantime. Whether it
 * has a manual and can be sold in instalments comes later; the page does not wait for it.
 */
export function useScannedBattery(code: string, dealerId: string) {
  const { page } = usePage()
  /** A late answer says nothing on another page. */
  const tell = (text: string) => page.state === 'top' && showToast(text)
  const telling = (text: string) => (error: unknown) => {
    if (!(error instanceof Refusal)) throw error
    tell(text)
    throw new Refusal(error.reply, text)
  }

  const record = useRecord(
    async (): Promise<WarrantyCard | undefined> => {
      const card = await readScannedBattery(code, dealerId).catch(telling(unreadBattery(code)))
      if (!card) tell(unknownBattery(code))
      // A battery that was found once stays on the screen.
      return card ?? record.data.value
    },
    { reloadOnShow: true },
  )
  const battery = record.data

  /** Once issued, a card stays so for this page. */
  const isIssued = ref(false)
  watch(battery, card => void (isIssued.value ||= sameCode(card?.isUse, 1)))

  const known = () => battery.value && { sku: battery.value.batteryStoreSku }
  const manual = useRecordFor(known, async () => {
    const goods = known()
    return goods && hasManual(goods.sku).catch(telling(brokenText))
  })
  const check = useRecordFor(known, async () => {
    const goods = known()
    return goods && checkGoodsBarCode(sessionUser()?.userId, code, goods.sku)
  })

  return {
    record,
    isIssued,
    /** Offered until it is known that there is none. */
    mayHaveManual: computed(() => manual.data.value !== false),
    /** The outcome of the instalment check where the battery can be, or has been, sold that way. */
    instalmentCheck: computed(() => {
      const found = check.problem.value ? undefined : check.data.value
      return isOneOf(found?.type, 0, 2, 3) ? found : undefined
    }),
  }
}
