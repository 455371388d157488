import { usePage } from '@/app/page'
import { showDialog, showToast } from '@/app/ui'
import { useAction } from '@/common/records/action'
import { requests } from '@/common/requests/backend'
import { scanBatteryCode } from '@/common/trade/batteryScan'
import { dataOf } from '@/common/requests/reply'
import { useTaps } from '@/common/navigation/taps'
import { readScannedBattery, unknownBattery, unreadBattery } from '@/home/warranty/calls'
import { barCodeInfo } from '@/home/warranty/records'
import type { InstalmentCheck } from './records'

/** @param userId on whose account the battery would be sold */
export const checkGoodsBarCode = async (userId: string | undefined, goodsBarCode: string, sku: string | undefined) =>
  dataOf(await requests.doPost3<InstalmentCheck>('appBtService/checkGoodsBarCode', { userId, goodsBarCode, sku })) ?? {}

const sold = { title: '提示', text: '该电池已生成白条订单，不可重复创建订单' }

/** Leads on from the check of a scanned battery, which stands in `barCodeInfo`. */
export function useCheckedBattery() {
  const { openPage } = usePage()

  return async function goOn({ type, order }: InstalmentCheck, sku: string | undefined) {
    switch (String(type)) {
      case '0':
        return openPage('/partner/pages/jdbt/installment', { sku })
      case '1':
        return showToast('抱歉，该产品不支持白条分期！')
      case '2':
        return void (await showDialog({ ...sold, confirmText: '我知道了', showCancel: false }))
      case '3':
        if (await showDialog({ ...sold, confirmText: '白条订单', cancelText: '取消' }))
          openPage('/partner/pages/jdbt/detail', { orderId: (order || {}).orderId })
        return
      case '4':
        return showToast('该用户未开通京东白条')
    }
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

  async function toScan() {
    if (lookUp.running.value || !taps.counts()) return
    const code = await scanBatteryCode()
    if (code === undefined) return
    if (!code) return showToast('二维码格式不正确')
    await lookUp.read({
      overlay: '加载中~',
      load: () => readScannedBattery(code),
      refused: () => showToast(unreadBattery(code)),
      async then(card) {
        if (!card) return showToast(unknownBattery(code, subject))
        barCodeInfo.set(card)
        const { fgk_goods_sku: sku } = card
        await check.read({ load: () => checkGoodsBarCode(seller(), code, sku), then: found => goOn(found, sku) })
      },
    })
  }

  return { toScan, scanning: lookUp.running }
}
