/*
 * Builds an order by scanning batteries: each code is checked, its goods are looked up for the
 * buyer, and it joins the line of its goods. Lines, address choice and remark live in one draft,
 * which `submit` hands over as a whole. The buyer's record has to be there before goods can be
 * looked up, so the first look-up reads it if needed.
 */
import { computed } from 'vue'
import { usePage } from '@/app/page'
import { showToast } from '@/app/ui'
import { useAction } from '@/common/records/action'
import { batteryCodeFromScan, hasBarcode } from '@/common/trade/batteryCode'
import { passes } from '@/common/forms/checks'
import { isSet, sameCode } from '@/common/values/codes'
import { useDraft, useKept } from '@/common/forms/draft'
import { sessionUser } from '@/common/session/current'
import { usePurchase } from '@/common/trade/purchase'
import { scanCodes, type Scan } from '@/platform/scanner'
import { useAddressChoice } from '../addresses/choice'
import { buyerDealerId, loginUserId } from '../cart/buyer'
import { orderList, showPlaced } from '../confirm/result'
import { readBatteryGoods, submitScannedOrder, type BatteryGoods, type ScannedLine } from './calls'

/** An order whose lines are the batteries that the seller hands over. */
export function useScanOrder() {
  usePurchase()
  const page = usePage<{ type: string }>()
  const providerName = computed(() => sessionUser()?.recordName ?? '')
  const entered = useDraft('order', { lines: [] as ScannedLine[], deliverId: '', remark: '' })
  // Kept apart from the order's draft. Sending adds the first battery of that try here, and the
  // search for an order whose answer was lost goes by these codes.
  const tries = useKept('tries', { batteries: [] as string[] })
  const address = useAddressChoice(entered, () => ({ dealer: buyerDealerId() }))
  // A scan spans many look-ups, and each of them runs on `action`, so the scan needs one of its
  // own.
  const scanning = useAction()
  // One at a time: no code joins the list while another is looked up, or while the order is on its way.
  const action = useAction()

  function add(code: string, goods: BatteryGoods) {
    // One line per kind of goods: a second battery with the same `goodsSku` adds its code there,
    // and the count of a line is the number of its codes.
    const line = entered.lines.find(({ goodsSku }) => sameCode(goodsSku, goods.goodsSku))
    const seller = { distName: providerName.value, distId: loginUserId() }
    if (line) line.barcodes.push(code)
    else entered.lines.push({ ...goods, ...seller, barcodes: [code], userType: 'ZDS' })
  }

  function remove(line: ScannedLine, code: string) {
    line.barcodes = line.barcodes.filter(other => other !== code)
    // A line goes with its last battery. `submit` relies on this, since it checks only that there
    // are lines.
    entered.lines = entered.lines.filter(({ barcodes }) => barcodes.length)
  }

  async function lookUp(code: string) {
    const { dealer } = address
    // The record already read is used again; only a missing one is asked for.
    const buyer = (dealer.data.value ?? (await dealer.read()))?.sfa_user_id
    if (!buyer || !isSet(buyer)) return showToast('未找到客户信息，无法添加商品')
    const goods = await readBatteryGoods(code, buyer)
    if (!goods) return showToast('未找到该电池的商品信息')
    add(code, goods)
    showToast('扫码成功')
  }

  // Looks through all lines, since a battery may be in the order just once.
  const isListed = (code: string) => entered.lines.some(line => hasBarcode(line.barcodes, code))

  /** Gives whether the scanner goes on. */
  async function take({ text }: Scan) {
    const code = batteryCodeFromScan(text)
    const isNew = passes([
      [!code, '无法识别该条码'],
      [isListed(code), '此电池已扫描，请勿重复扫描'],
    ])
    // Waits for the look-up, because the next line tells its outcome from the list.
    if (isNew) await action.read({ load: () => lookUp(code), overlay: '扫码识别中...' })
    // True after a successful look-up and also for a repeated battery, so scanning goes on in both
    // cases. A look-up that adds nothing gives false.
    return isListed(code)
  }
  const count = () => entered.lines.reduce((sum, { barcodes }) => sum + barcodes.length, 0)

  function submit() {
    if (!passes([[!entered.lines.length, '提交商品为空，请扫码添加'], address.check()])) return
    // `tries.batteries` is passed as the array itself, so codes pushed while sending are kept for
    // a later try.
    const { change, found } = submitScannedOrder(entered.lines, entered, tries.batteries)
    return action.run({
      ...change,
      ask: '提交后表示已配送，确认提交？',
      overlay: '提交中~',
      leaves: true,
      then(answered) {
        showToast('提交成功', { mask: true })
        // Without an answer, the order found on the server is used. If there is none either, the
        // list of orders opens instead of the placed one.
        const order = answered ?? found()
        page.later(2000, () =>
          order
            ? showPlaced(page, [order], { type: page.query.type || '0' })
            : page.replacePage(orderList, { selIndex: 0 }),
        )
      },
    })
  }

  return {
    providerName,
    entered,
    address,
    isBusy: action.running,
    // The count is passed as a function, so that it can be taken anew after each battery.
    scan: () => scanning.read({ load: () => scanCodes(take, () => [count()]) }),
    remove,
    submit,
  }
}
