import { computed, reactive, toRefs } from 'vue'
import { usePage } from '@/app/page'
import { showToast } from '@/app/ui'
import { useAction } from '@/common/records/action'
import type { BatteryGoods } from '@/common/trade/batteryGoods'
import { passes } from '@/common/forms/checks'
import { markSaved, useDraft } from '@/common/forms/draft'
import type { Refusal } from '@/common/requests/reply'
import { scanBatteryCode } from '@/common/trade/batteryScan'
import { scanCode } from '@/platform/scanner'
import { checkBatteryCode, checkVoucher, verify } from './calls'
import { successInfo, type GrouponCheckResult, type GrouponVerifyResult } from './records'

const empty = {
  /** The voucher, once its check has passed. */
  tgCodeInfo: undefined as GrouponCheckResult | undefined,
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
export function useVerification() {
  const { openPage } = usePage()
  const entered = useDraft('voucher', empty)
  const tgCode2 = computed(() => String(entered.tgCodeInfo?.json.order_id ?? ''))
  const action = useAction()

  /** A voucher that can be redeemed is a new one, with a battery and photos of its own. */
  function takeVoucher(found: GrouponCheckResult) {
    for (const field of ['dcCode2', 'carImgId', 'batteryImgId'] as const)
      if (entered.redeemed.includes(entered[field])) entered[field] = ''
    if (!entered.dcCode2) entered.dcCodeInfo = undefined
    entered.tgCodeInfo = found
  }

  const checkDyGrouponCode = (voucher: Parameters<typeof checkVoucher>[0]) =>
    action.read({
      load() {
        // Whatever becomes of the check, the former voucher is not meant any more.
        entered.tgCodeInfo = undefined
        return checkVoucher(voucher)
      },
      overlay: '加载中',
      then: takeVoucher,
    })

  /** After a lost answer the code stays, unchecked: it need not be typed again. */
  const enterBattery = (code: string) =>
    action.read({
      load() {
        Object.assign(entered, { dcCode2: code, dcCodeInfo: undefined })
        return checkBatteryCode(code)
      },
      overlay: '加载中',
      then: goods => void (entered.dcCodeInfo = goods),
      refused({ message }: Refusal) {
        entered.dcCode2 = ''
        showToast(message)
      },
    })

  async function scanVoucher() {
    const scan = await scanCode()
    if (scan) await checkDyGrouponCode({ shortUrl: scan.text })
  }

  async function scanBattery() {
    const code = await scanBatteryCode()
    if (code === undefined) return
    if (code) await enterBattery(code)
    else showToast('请扫描正确的条码')
  }

  function showOrder(order: GrouponVerifyResult | undefined) {
    // The entries stay, but nothing of them is lost any more.
    entered.redeemed = [entered.dcCode2, entered.carImgId, entered.batteryImgId]
    markSaved(entered)
    successInfo.set(order)
    openPage('/activity/DY/success')
  }

  async function redeem() {
    const { tgCodeInfo: voucher, dcCode2: batteryCode } = entered
    if (voucher && batteryCode && !entered.dcCodeInfo && !(await enterBattery(batteryCode))) return
    const { dcCodeInfo: goods, carImgId, batteryImgId } = entered
    const isComplete = passes([
      [!voucher, '请录入团购券码'],
      [!goods, '请录入电池条码'],
      [!carImgId, '请上传车辆正面照'],
      [!batteryImgId, '请上传电池安装照片'],
    ])
    if (!isComplete) return
    let known: GrouponVerifyResult | undefined
    await action.run({
      ...verify({ voucher: voucher!, batteryCode, goods: goods!, carImgId, batteryImgId }, order => (known = order)),
      overlay: '加载中',
      then: order => showOrder(order ?? known),
      // It was redeemed with another battery.
      changed: () => openPage('/activity/DY/krqList'),
    })
  }

  return reactive({
    ...toRefs(entered),
    tgCode2,
    running: action.running,
    checkDyGrouponCode,
    enterBattery,
    scanVoucher,
    scanBattery,
    redeem,
  })
}
