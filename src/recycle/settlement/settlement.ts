import { computed, ref, toRef } from 'vue'
import { usePage } from '@/app/page'
import { showDialog, showToast } from '@/app/ui'
import { useAction } from '@/common/records/action'
import { passes } from '@/common/forms/checks'
import { useDraft } from '@/common/forms/draft'
import { defineHandOver } from '@/common/navigation/handOver'
import { sum } from '@/common/values/numbers'
import { useRecord } from '@/common/records/record'
import { listIn, type Maybe } from '@/common/requests/reply'
import { companyId } from '../account'
import { isTypedAmount } from '../amounts'
import { readGoodsTypes } from '../intake/calls'
import { addType } from '../intake/handOvers'
import { receiveOrder, sucessInfo } from '../orders/calls'
import type { OutOrderHeader } from '../orders/records'
import { readUnitPrices } from '../prices/calls'
import { lineProblem, newLine, settlementLine, type PricedLine } from './lines'

/** The order to settle. The page writes its lines back, so they outlive a reload. */
export const jsInfo = defineHandOver<{ order?: OutOrderHeader; goodsList?: Maybe<PricedLine[]> }>('jsInfo', {
  kept: true,
})

/** A receipt with a quantity for each line and an amount that the buyer names itself. */
export function useSettlement() {
  const { onShow, restartAt } = usePage()
  const action = useAction()

  const order = jsInfo.get()?.order
  const outId = order?.outId ?? ''
  const lines = computed({
    get: () => listIn(jsInfo.get()?.goodsList),
    set: goodsList => jsInfo.set({ order, goodsList }),
  })
  const goodsPayPrice = toRef(useDraft(`settlement ${outId}`, { goodsPayPrice: '' }), 'goodsPayPrice')

  const typeLength = useRecord(async () => (await readGoodsTypes()).length, { reloadOnShow: true })
  const addFlag = computed(() => lines.value.length !== typeLength.data.value)

  function add(type: string) {
    if (lines.value.some(line => line.og_goods_type === type)) return showToast('此类型列表已有')
    return action.read({
      load: () => readUnitPrices(companyId()),
      overlay: '加载中',
      then(prices) {
        const line = newLine(type, prices)
        if (line) lines.value = [...lines.value, line]
        else showToast('该类型没有设置价格')
      },
    })
  }
  onShow(() => {
    const type = addType.take()
    if (type) void add(type)
  })

  function enter(at: number, entry: PricedLine) {
    lines.value = lines.value.map((line, place) => (place === at ? { ...line, ...entry } : line))
  }

  async function remove(at: number) {
    const line = lines.value[at]
    if (await showDialog({ title: '提示', text: '确认移除吗' }))
      lines.value = lines.value.filter(other => other !== line)
  }

  /** From the first try on, the lines that fail their check are marked. */
  const tried = ref(false)

  function cfSettle() {
    tried.value = true
    const problem = lines.value.map(lineProblem).filter(Boolean).at(-1)
    if (problem) return showToast(problem)
    const amount = goodsPayPrice.value
    const isSound = passes([
      [!amount, '请输入结算金额'],
      [!isTypedAmount(amount), '结算金额格式不正确'],
    ])
    if (!isSound) return

    const settled = lines.value.map(settlementLine)
    const receipt = { outId, goodsPayPrice: amount, priceInfo: JSON.stringify(settled) }
    const { change, result } = receiveOrder(receipt, {}, sum(...settled.map(line => line.payPrice)))
    return action.run({
      ...change,
      ask: { title: '提示', text: '确认入库并结算吗' },
      overlay: '提交中',
      leaves: true,
      then(data) {
        sucessInfo.set(result(data))
        jsInfo.clear()
        restartAt('/recycle/pages/batterRecycle/otherSInStoreSucc')
      },
    })
  }

  return { order, lines, goodsPayPrice, typeLength, addFlag, tried, running: action.running, enter, remove, cfSettle }
}
