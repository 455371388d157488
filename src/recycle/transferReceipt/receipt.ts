import { computed } from 'vue'
import { usePage } from '@/app/page'
import { withQuery } from '@/app/registry'
import { showProblem } from '@/common/forms/checks'
import { useAction } from '@/common/records/action'
import { useDraft } from '@/common/forms/draft'
import { exact } from '@/common/values/numbers'
import { useRecord } from '@/common/records/record'
import { countsBatteries } from '@/common/session/recyclingAccount'
import { useCampaignCity } from '../campaign/campaignCity'
import { useCheckIn } from '../checkIn/checkIn'
import { useFactoryPayment } from '../payment/factoryPayment'
import { paymentQuestion } from '../payment/question'
import { useRepayment } from '../payment/repayment'
import { readOrderGoods, readTransferPointOrder, receiveAtTransferPoint } from './calls'
import { entriesOf, linesProblem, receivingLines, repriced, splitCoupons, totalsOf, type Entries } from './lines'

const orderDetail = '/recycle/pages/JZZYDSale/orderDet'

interface Query {
  outId: string
  outNo: string
  /** Both name the seller; the list passes only the first. */
  creditUserId: string
  recordId: string
  /** The buyer. */
  recycleFactoryId: string
}

/** Everything behind a transfer point's receipt: the lines, who pays, the check-in, and sending it. */
export function useTransferReceipt() {
  const { query, leavePast, leaveTo } = usePage<Query>()
  const outId = query.outId ?? ''

  // One record: without the order nobody knows whether a check-in is needed.
  const record = useRecord(async () => {
    const [rows, detail] = await Promise.all([readOrderGoods(outId), readTransferPointOrder(outId)])
    return detail && rows.length ? { ...detail, rows } : undefined
  })
  const order = computed(() => record.data.value?.order)
  const rows = () => record.data.value?.rows ?? []

  /** What was typed, by the line's type and its place among those of that type: a new read may give another order. */
  const typed = useDraft<Record<string, Entries>>('lines', {})
  function keyOf(at: number) {
    const type = rows()[at].og_goods_type
    const before = rows().filter((row, place) => place < at && row.og_goods_type === type)
    return `${before.length} ${type}`
  }
  const entriesAt = (at: number) => typed[keyOf(at)] ?? entriesOf(rows()[at])

  const lines = computed(() => splitCoupons(rows().map((row, at) => ({ ...row, ...entriesAt(at) }))))
  const couponWeight = computed(() => exact(record.data.value?.cashCoupon.occWeight))
  const totals = computed(() => totalsOf(lines.value, couponWeight.value))
  /** The seller has advanced rewards to shops, and gets them back only against a check-in. */
  const needsCheckIn = computed(() => !exact(order.value?.krqPrice).eq(0))

  const paid = { total: () => totals.value.totalPrice, applies: () => Boolean(order.value) }
  const sellerId = () => query.creditUserId || order.value?.outRecycleId
  const payment = useFactoryPayment({
    ...paid,
    recorded: () => record.data.value?.receivingOrder,
    sellerId: () => query.recordId || sellerId(),
  })
  const repayment = useRepayment({
    ...paid,
    sellerId,
    buyerId: () => query.recycleFactoryId || order.value?.outRecycleNetworkId,
    optional: true,
  })
  const checkIn = useCheckIn({ sellerId: () => order.value?.outRecycleId, proof: 'weighing' })

  function enter(at: number, change: Partial<Entries>) {
    typed[keyOf(at)] = { ...entriesAt(at), ...change }
    for (const [other, row] of rows().entries())
      if (row.og_goods_type === rows()[at].og_goods_type) typed[keyOf(other)] = repriced(entriesAt(other))
    payment.reset()
  }

  function setCount(at: number, og_goods_count: string) {
    typed[keyOf(at)] = { ...entriesAt(at), og_goods_count }
  }

  // The backend judges a receipt by the credit of both sides, too.
  const action = useAction(() => Promise.all([record.reload(), payment.reload(), repayment.debt.reload()]))
  const campaign = useCampaignCity(action)

  async function submit() {
    if (!order.value || !(await campaign.isSettled())) return
    const problem =
      linesProblem(lines.value, countsBatteries()) ??
      payment.problem() ??
      repayment.problem() ??
      (needsCheckIn.value ? checkIn.problem() : undefined)
    if (problem) return showProblem(problem)
    return action.run({
      ...receiveAtTransferPoint(
        outId,
        receivingLines(lines.value),
        { ...payment.fields(), ...repayment.fields() },
        payment.entered.byFactory,
        needsCheckIn.value ? { ...checkIn.fields(), krqPrice: order.value.krqPrice } : {},
      ),
      ask: paymentQuestion(totals.value.totalWeight, {
        total: totals.value.totalPrice,
        byFactory: payment.byFactory(),
        repaid: repayment.fields().hkAmount,
      }),
      overlay: '提交中',
      done: '入库成功',
      leaves: true,
      // Somebody else has received it, or it is void: the detail shows which.
      changed: () => leaveTo(withQuery(orderDetail, { outId })),
      // The order's detail closes too, where it lies below.
      then: () => leavePast(orderDetail),
    })
  }

  return {
    record,
    order,
    outNo: computed(() => query.outNo || order.value?.outNo),
    lines,
    totals,
    hasCoupons: computed(() => !couponWeight.value.eq(0)),
    needsCheckIn,
    campaign,
    payment,
    repayment,
    checkIn,
    running: action.running,
    enter,
    setCount,
    submit,
  }
}
