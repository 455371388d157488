import { computed, ref, watch, type Ref } from 'vue'
import { usePage } from '@/app/page'
import { showProblem } from '@/common/forms/checks'
import type { Action } from '@/common/records/action'
import { isSet } from '@/common/values/codes'
import { sum } from '@/common/values/numbers'
import { unlessRefused } from '@/common/requests/quietly'
import { useRecord } from '@/common/records/record'
import { sideRead } from '@/common/records/sideRead'
import { countsBatteries, recyclingPlatform } from '@/common/session/recyclingAccount'
import { isEmpty } from '../amounts'
import { useCampaignCity } from '../campaign/campaignCity'
import { orderToReceive, receiptToSend } from '../checkIn/handOvers'
import { readUsableStock, receiptResult, receiveOrder } from '../orders/calls'
import { needsCount, totalsOf, usableStock } from '../orders/lines'
import { receiptOf, receiptProblem, type LineProblem } from '../orders/receipt'
import type { OutOrderDetail, OutOrderReceipt } from '../orders/records'
import { rewardOf, usedCards } from '../orders/reward'
import { sellsFromStock } from '../orders/states'
import { useFactoryPayment } from '../payment/factoryPayment'
import { paymentQuestion } from '../payment/question'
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

  const campaign = useCampaignCity(action)
  /** The campaign decides whether the other lines go out with their counts. */
  const asksCampaign = computed(() => receives.value && lines.value.some(line => !needsCount(line.og_pay_type, false)))

  const cards = computed(() => usedCards(detail().warrantyList, lines.value))
  const receives = computed(() => canReceive(order(), view.value))
  /** A provider whose receipt uses campaign cards has to check in at the seller's shop. */
  const isCampaign = computed(() => view.value.role === 'FWS' && receives.value && cards.value.length > 0)
  const reward = computed(
    () => (isCampaign.value && rewardOf(lines.value, cards.value.length, order().isKR)) || order().krqPrice,
  )

  const paid = { total: () => totalPrice.value, sellerId }
  const payment = useFactoryPayment({
    ...paid,
    applies: () => receives.value && recyclingPlatform() === 'JZZYD',
    recorded: () => detail().receivingOrder,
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
    const { change, result } = receiveOrder(receipt, detail())
    return action.run({
      ...change,
      ask: paymentQuestion(totalsOf(lines.value).weight, {
        total: totalPrice.value,
        byFactory: payment.byFactory(),
        repaid: receipt.hkAmount ?? order().hkAmount,
      }),
      overlay: '提交中',
      leaves: true,
      then(data) {
        receiptResult.set(result(data))
        restartAt('/recycle/pages/batterRecycle/otherSInStoreSucc')
      },
    })
  }

  function openCheckIn(receipt: OutOrderReceipt) {
    receiptToSend.set(receipt)
    orderToReceive.set({ ...detail(), order: { ...order(), krqPrice: reward.value }, warrantyList: cards.value })
    openPage('/recycle/pages/batterySale/gork')
  }

  return {
    working,
    receives,
    lines,
    totalPrice,
    stock,
    stockSide,
    showsStock,
    campaign,
    asksCampaign,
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
    /** What the backend judges a receipt by, beside the order. */
    async reload() {
      if (!receives.value) return
      await Promise.all([showsStock.value && stock.reload(), payment.reload(), repayment.debt.reload()])
    },
    async receive() {
      if (asksCampaign.value && !(await campaign.isSettled())) return
      const receipt = checkedReceipt()
      return receipt && (isCampaign.value ? openCheckIn(receipt) : submit(receipt))
    },
  }
}

export type Receiving = ReturnType<typeof useReceiving>
