import { computed, reactive, toRefs } from 'vue'
import { usePage } from '@/app/page'
import { showToast } from '@/app/ui'
import { useAction } from '@/common/records/action'
import type { BatteryGoods } from '@/common/trade/batteryGoods'
import { passes } from '@/common/forms/checks'
import { markSaved, useDraft } from '@/common/forms/draft'
import type { Refusal } from '@/common/requests/reply'
import { needBatteryCode } from '@/common/trade/batteryScan'
import { scanCode } from '@/platform/scanner'
import { checkBatteryCode, checkVoucher, redeemVoucher } from './calls'
import { lastRedemption, type GroupBuyVoucher, type RedemptionResult } from './records'

const empty = {
  /** The voucher, once its check has passed. */
  tgCodeInfo: undefined as GroupBuyVoucher | undefined,
  /** The battery's code, shown as soon as it is entered. */
  dcCode2: '',
  /** The battery's goods, once its check has passed. */
  dcCodeInfo: undefined as BatteryGoods | undefined,
  carImgId: '',
  batteryImgId: '',
  /** The battery and the photos of the last redemption. */
  redeemed: [] as string[],
}

/** A voucher, a battery and two photos become a group-buy order. */
export function useRedemption() {
  const { openPage } = usePage()
  const entered = useDraft('voucher', empty)
  const { tgCodeInfo: voucher, dcCode2: batteryCode, dcCodeInfo: goods, carImgId, batteryImgId } = toRefs(entered)
  const voucherCode = computed(() => String(voucher.value?.json.order_id ?? ''))
  const action = useAction()

  /** A voucher that can be redeemed is a new one, with a battery and photos of its own. */
  function takeVoucher(found: GroupBuyVoucher) {
    for (const field of ['dcCode2', 'carImgId', 'batteryImgId'] as const)
      if (entered.redeemed.includes(entered[field])) entered[field] = ''
    if (!batteryCode.value) goods.value = undefined
    voucher.value = found
  }

  const enterVoucher = (code: Parameters<typeof checkVoucher>[0]) =>
    action.read({
      load() {
        // Whatever becomes of the check, the former voucher is not meant any more.
        voucher.value = undefined
        return checkVoucher(code)
      },
      overlay: '加载中',
      then: takeVoucher,
    })

  /** After a lost answer the code stays, unchecked: it need not be typed again. */
  const enterBattery = (code: string) =>
    action.read({
      load() {
        batteryCode.value = code
        goods.value = undefined
        return checkBatteryCode(code)
      },
      overlay: '加载中',
      then: found => void (goods.value = found),
      refused({ message }: Refusal) {
        batteryCode.value = ''
        showToast(message)
      },
    })

  async function scanVoucher() {
    const scan = await scanCode()
    if (scan) await enterVoucher({ shortUrl: scan.text })
  }

  async function scanBattery() {
    const code = await needBatteryCode()
    if (code) await enterBattery(code)
  }

  function showOrder(order: RedemptionResult | undefined) {
    // The entries stay, but nothing of them is lost any more.
    entered.redeemed = [batteryCode.value, carImgId.value, batteryImgId.value]
    markSaved(entered)
    lastRedemption.set(order)
    openPage('/activity/DY/success')
  }

  async function redeem() {
    const isUnchecked = voucher.value && batteryCode.value && !goods.value
    if (isUnchecked && !(await enterBattery(batteryCode.value))) return
    const isComplete = passes([
      [!voucher.value, '请录入团购券码'],
      [!goods.value, '请录入电池条码'],
      [!carImgId.value, '请上传车辆正面照'],
      [!batteryImgId.value, '请上传电池安装照片'],
    ])
    if (!isComplete) return
    const redemption = {
      voucher: voucher.value!,
      batteryCode: batteryCode.value,
      goods: goods.value!,
      carImgId: carImgId.value,
      batteryImgId: batteryImgId.value,
    }
    let known: RedemptionResult | undefined
    await action.run({
      ...redeemVoucher(redemption, order => (known = order)),
      overlay: '加载中',
      then: order => showOrder(order ?? known),
      // It was redeemed with another battery or other photos: its order tells.
      changed: () => openPage('/activity/DY/krqList'),
    })
  }

  return reactive({
    voucher,
    voucherCode,
    batteryCode,
    goods,
    carImgId,
    batteryImgId,
    running: action.running,
    enterVoucher,
    enterBattery,
    scanVoucher,
    scanBattery,
    redeem,
  })
}
