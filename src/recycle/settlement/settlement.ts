/*
 * Runs the page on which a buyer receives an order and settles it. The order and its lines come by
 * hand-over and are copied into a draft, where lines can be added at the buyer's own prices or
 * removed. Settling checks the lines first and the typed amount second, then asks for confirmation
 * and sends both. Success passes the result on, clears the hand-over and restarts at the result
 * page.
 */
import { computed, ref } from 'vue'
import { usePage } from '@/app/page'
import { withQuery } from '@/app/registry'
import { showDialog, showToast } from '@/app/ui'
import { useAction } from '@/common/records/action'
import { passes, showProblem } from '@/common/forms/checks'
import { useDraft } from '@/common/forms/draft'
import { defineHandOver } from '@/common/navigation/handOver'
import { yuan } from '@/common/values/figures'
import { useRecord } from '@/common/records/record'
import { listIn, type Maybe } from '@/common/requests/reply'
import { companyId } from '@/common/session/recyclingAccount'
import { isTypedAmount } from '../amounts'
import { readGoodsTypes } from '../intake/calls'
import { typeToAdd } from '../intake/handOvers'
import { receiptResult, receiveOrder } from '../orders/calls'
import type { OutOrderHeader } from '../orders/records'
import { readUnitPrices } from '../prices/calls'
import { lineProblem, newLine, settlementLine, type PricedLine } from './lines'

const orderToSettle = defineHandOver<{ order?: OutOrderHeader; goodsList?: Maybe<PricedLine[]> }>('jsInfo', {
  kept: true,
})

/** A receipt with a quantity for each line and an amount that the buyer names itself. */
export function useSettlement() {
  const { onShow, leaveTo, restartAt } = usePage()
  const action = useAction()

  const { order, goodsList } = orderToSettle.get() ?? {}
  const outId = order?.outId ?? ''
  // The ids start as positions: three lines get 0, 1 and 2. They tell lines apart on the page.
  const entered = useDraft('settlement', {
    lines: listIn(goodsList).map((line, id) => ({ ...line, id })),
    goodsPayPrice: '',
  })

  const typeCount = useRecord(async () => (await readGoodsTypes()).length, { reloadOnShow: true })
  const hasMoreTypes = computed(() => entered.lines.length !== typeCount.data.value)

  function add(type: string) {
    if (entered.lines.some(line => line.og_goods_type === type)) return showToast('此类型列表已有')
    return action.read({
      load: () => readUnitPrices(companyId()),
      overlay: '加载中',
      then(prices) {
        const line = newLine(type, prices)
        // New lines go to the end, so one above the last id is free even after a removal: with 0
        // and 2 left it is 3, where the list's length would give 2 again. In an empty list it is
        // 1.
        if (line) entered.lines.push({ ...line, id: (entered.lines.at(-1)?.id ?? 0) + 1 })
        else showToast('该类型没有设置价格')
      },
    })
  }
  onShow(() => {
    const type = typeToAdd.take()
    if (type) void add(type)
  })

  // Lines are compared by identity, so `line` has to be the object out of `entered.lines`, not a
  // copy.
  async function remove(line: PricedLine) {
    if (await showDialog({ title: '提示', text: '确认移除吗' }))
      entered.lines = entered.lines.filter(other => other !== line)
  }

  /** From the first try on, the lines that fail their check are marked. */
  const tried = ref(false)

  function settle() {
    tried.value = true
    // When several lines fail, the problem of the last one is shown.
    const problem = entered.lines.map(lineProblem).filter(Boolean).at(-1)
    if (problem) return showProblem(problem)
    const amount = entered.goodsPayPrice
    const isSound = passes([
      [!amount, '请输入结算金额'],
      [!isTypedAmount(amount), '结算金额格式不正确'],
    ])
    if (!isSound) return

    // Lines go out in settlement units, so 1234 kilograms become "1.234" tonnes. The amount paid
    // is the one typed, not the sum of these lines.
    const priceInfo = JSON.stringify(entered.lines.map(settlementLine))
    const { change, result } = receiveOrder({ outId, goodsPayPrice: amount, priceInfo })
    return action.run({
      ...change,
      ask: { title: '提示', text: `结算金额${yuan(amount)}\n确认入库并结算吗` },
      overlay: '提交中',
      leaves: true,
      // It is received already, or void: the detail shows which.
      changed: () => leaveTo(withQuery('/recycle/pages/batterySale/saleOrderDetail', { scan: 1, outId })),
      then(data) {
        receiptResult.set(result(data))
        // The hand-over is kept, so the settled order would stay in it without this.
        orderToSettle.clear()
        restartAt('/recycle/pages/batterRecycle/otherSInStoreSucc')
      },
    })
  }

  return { order, entered, typeCount, hasMoreTypes, tried, running: action.running, remove, settle }
}
