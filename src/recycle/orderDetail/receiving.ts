import { computed, ref, watch, type Ref } from 'vue'
import { usePage } from '@/app/page'
import { showProblem } from '@/common/forms/checks'
import type { Action } from '@/common/records/action'
import { isSet } from '@/common/values/codes'
import { sum } from '@/common/values/numbers'
import { unlessRefused } from '@/common/requests/quietly'
import { useRecord } from '@/common/records/record'
import { sideRead } from '@/common/records/sideRead'
import { countsBatteries, recyclingPlatform } from '../account'
import { isEmpty } from '../amounts'
import { rkInfo, rkOrderInfo } from '../checkIn/handOvers'
import { readUsableStock, receiveOrder, sucessInfo } from '../orders/calls'
import { usableStock } from '../orders/lines'
import { receiptOf, receiptProblem, type LineProblem } from '../orders/receipt'
import type { OutOrderDetail, OutOrderReceipt } from '../orders/records'
import { rewardOf, usedCards } from '../orders/reward'
import { sellsFromStock } from '../orders/states'
import { useFactoryPayment } from '../payment/factoryPayment'
import { useRepayment } from '../payment/repayment'
import { canReceive, isWorking, showsDebt, type View } from './rules'
import { useTypedLines, type LineEntry } from './typedLines'

/** The lines of an order with all that follows from them, up to the buyer's receipt. */
export function useReceiving(outId: string, detail: () => OutOrderDetail, view: Ref<View>, action: Action) {
  const { openPage, restartAt } = usePage()
  const order = () => detail().order
  const sellerId = () => order().outRecycleId
  const working = computed(() => isWorking(order(), view.value))

  const showsStock = computed(() => working.value && sellsFromStock(order().outRecycleType))
  // A stock that the backend won't tell, or whose owner is unknown, sets no limit.
  const stock = useRecord(async () => (isSet(sellerId()) ? unlessRefused(readUsableStock(sellerId()!)) : undefined), {
    lazy: true,
  })
  watch(showsStock, shows => shows && void stock.reload(), { immediate: true })
  const stockSide = sideRead(stock, '可用库存')

  const typed = useTypedLines(detail)
  const lines = computed(() =>
    typed.lines.value.map(line => ({
      ...line,
      goodsCanuse: usableStock(line.og_goods_type, stock.data.value ?? [], detail().goodsList),
    })),
  )
  const totalPrice = computed(() => sum(...lines.value.map(line => line.og_goods_price)))

  const cards = computed(() => usedCards(detail().warrantyList, lines.value))
  /** A provider whose receipt uses campaign cards has to check in at the seller's shop. */
  const isCampaign = computed(
    () => view.value.loginuserType === 'FWS' && canReceive(order(), view.value) && cards.value.length > 0,
  )
  const reward = computed(
    () => (isCampaign.value && rewardOf(lines.value, cards.value.length, order().isKR)) || order().krqPrice,
  )

  const paid = { total: () => totalPrice.value, sellerId }
  const payment = useFactoryPayment({
    ...paid,
    applies: () => canReceive(order(), view.value) && recyclingPlatform() === 'JZZYD',
  })
  const repayment = useRepayment({
    ...paid,
    buyerId: () => order().outRecycleNetworkId,
    applies: () => showsDebt(detail(), view.value) && isEmpty(order().hkAmount),
  })

  /** The line that failed the last check; a new record each time, so that the list can scroll to it again. */
  const failed = ref<LineProblem>()

  /** The receipt, or nothing after telling what is wrong. */
  function checkedReceipt(): OutOrderReceipt | undefined {
    failed.value = receiptProblem(lines.value, countsBatteries())
    const problem =
      failed.value?.message ||
      (!lines.value.length && '请先录入废旧电池信息') ||
      (showsStock.value && stockSide.problem()) ||
      payment.problem() ||
      repayment.problem()
    if (problem) return void showProblem(problem)
    return { ...receiptOf(outId, lines.value, countsBatteries()), ...payment.fields(), ...repayment.fields() }
  }

  function submit(receipt: OutOrderReceipt) {
    const { change, result } = receiveOrder(receipt)
    return action.run({
      ...change,
      ask: '确认提交？',
      overlay: '提交中',
      leaves: true,
      then(data) {
        sucessInfo.set(result(data))
        restartAt('/recycle/pages/batterRecycle/otherSInStoreSucc')
      },
    })
  }

  function toqd(receipt: OutOrderReceipt) {
    rkInfo.set(receipt)
    rkOrderInfo.set({ ...detail(), order: { ...order(), krqPrice: reward.value }, warrantyList: cards.value })
    openPage('/recycle/pages/batterySale/gork')
  }

  return {
    working,
    lines,
    totalPrice,
    stock,
    stockSide,
    showsStock,
    cards,
    reward,
    payment,
    repayment,
    failed,
    enter(at: number, entry: LineEntry) {
      // On a record a weight changes the totals only.
      typed.enter(at, entry, working.value || !('goodsWeigth' in entry))
      payment.reset()
    },
    receive() {
      const receipt = checkedReceipt()
      return receipt && (isCampaign.value ? toqd(receipt) : submit(receipt))
    },
  }
}

export type Receiving = ReturnType<typeof useReceiving>
