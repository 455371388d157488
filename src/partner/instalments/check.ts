/*
 * Leads from the scan of a battery to its sale on instalments, or says why it can't be sold. A
 * scan gets a code, reads the battery's card, has its goods checked for the seller and passes all
 * of that to `goOn`, which decides by the check's type.
 */
import { usePage } from '@/app/page'
import { showDialog, showToast } from '@/app/ui'
import { useAction } from '@/common/records/action'
import { needBatteryCode } from '@/common/trade/batteryScan'
import { isOneOf, sameCode } from '@/common/values/codes'
import { useTaps } from '@/common/navigation/taps'
import { checkGoodsBarCode, readScannedBattery, unknownBattery, unreadBattery } from '@/home/warranty/calls'
import { scannedBattery, scannedCode, type WarrantyCard, type InstalmentCheck } from '@/home/warranty/records'
import { orderIn } from './records'

const sold = { title: '提示', text: '该电池已生成白条订单，不可重复创建订单' }

const reasons: Record<string, string> = { 1: '抱歉，该产品不支持白条分期！', 4: '该用户未开通京东白条' }

/** Says why a battery can't be sold. */
export function tellUnsold({ type }: InstalmentCheck, unknown?: string) {
  // `goOn` deals with type 3 itself, so from there only type 2 gets this dialog; other callers may
  // bring either.
  if (isOneOf(type, 2, 3)) return void showDialog({ ...sold, confirmText: '我知道了', showCancel: false })
  // A type without a text of its own uses the caller's `unknown`; without that too, nothing is
  // shown.
  const reason = reasons[String(type)] ?? unknown
  if (reason) showToast(reason)
}

/** Leads on from the check of a scanned battery. */
export function useCheckedBattery() {
  const { openPage } = usePage()

  return async function goOn(found: InstalmentCheck, card: WarrantyCard, code: string, sku = card.fgk_goods_sku) {
    if (sameCode(found.type, 0)) {
      // Card and code are handed over before the page opens; the address carries only the `sku`.
      scannedBattery.set(card)
      scannedCode.set(code)
      return openPage('/partner/pages/jdbt/installment', { sku })
    }
    // Only type 3 goes on to offer the order that already exists.
    if (!sameCode(found.type, 3)) return tellUnsold(found)
    if (await showDialog({ ...sold, confirmText: '白条订单', cancelText: '取消' }))
      openPage('/partner/pages/jdbt/detail', { orderId: orderIn(found) })
  }
}

/**
 * Scans a battery and leads on from its check.
 *
 * @param seller on whose account it would be sold
 * @param subject how the page begins to say that a code is unknown
 */
export function useBatteryScan(seller: () => string | undefined, subject?: string) {
  const goOn = useCheckedBattery()
  const lookUp = useAction()
  const check = useAction()
  const taps = useTaps()

  async function scan() {
    if (lookUp.running.value || !taps.counts()) return
    const code = await needBatteryCode('二维码格式不正确')
    if (!code) return
    await lookUp.read({
      overlay: '加载中~',
      load: () => readScannedBattery(code),
      refused: () => showToast(unreadBattery(code)),
      async then(card) {
        // An empty answer means an unknown code, while a refused request is told as an unread one.
        if (!card) return showToast(unknownBattery(code, subject))
        await check.read({
          overlay: '加载中~',
          load: () => checkGoodsBarCode(seller(), code, card.fgk_goods_sku),
          then: found => goOn(found, card, code),
        })
      },
    })
  }

  // The look-up's state, which also blocks a second scan; that of `check` is not handed out.
  return { scan, scanning: lookUp.running }
}
