import { computed, ref, watch } from 'vue'
import { usePage } from '@/app/page'
import { showToast } from '@/app/ui'
import { fillIn, useDraft } from '@/common/forms/draft'
import { useRecord } from '@/common/records/record'
import { sideRead } from '@/common/records/sideRead'
import { isEmpty } from '../amounts'
import { readCredit } from '../recyclerOrders/calls'
import { orderLines, payChoice } from './handOvers'
import { totalOf } from './lines'
import { factoryPart, ownPart, type RecyclerPayWay } from './paySplit'
import { submitPage } from './routes'

export function usePayWay() {
  const { later, leaveTo } = usePage()
  const earlier = payChoice.get()
  const orderMoney = totalOf(orderLines())

  const hasLines = orderLines().length > 0

  const credit = useRecord(async () => earlier?.limitMoney ?? (await readCredit('recycler')) ?? 0, { lazy: !hasLines })
  const creditSide = sideRead(credit, '可用额度')
  const limitMoney = computed(() => credit.data.value ?? 0)

  const entered = useDraft('way', {
    radioChkValue: earlier?.radioChkValue,
    factoryId: earlier?.factoryId ?? '',
    factoryName: earlier?.factoryName ?? '',
    /** The factory's part while it is typed. */
    typed: String(earlier?.otherPrice ?? ''),
  })
  const otherPrice = ref(0)
  const selfPayMoney = computed(() => ownPart(orderMoney, otherPrice.value))

  /** Ends the editing of the factory's part. */
  function settle() {
    if (entered.radioChkValue !== '1') return void (otherPrice.value = 0)
    const part = factoryPart(orderMoney, limitMoney.value, entered.typed)
    if (part.problem) showToast(part.problem)
    otherPrice.value = part.otherPrice
    entered.typed = String(part.otherPrice)
  }

  function changeWay(way: RecyclerPayWay) {
    // The kit tells every tap, also one on the way that is chosen already.
    if (way === entered.radioChkValue) return
    Object.assign(entered, { radioChkValue: way, typed: '' })
    settle()
  }

  function fitToCredit() {
    if (!entered.radioChkValue || !limitMoney.value) changeWay(limitMoney.value > 0 ? '1' : '2')
    else settle()
  }
  watch(credit.data, () => fillIn(entered, fitToCredit))

  const confirming = ref(false)

  function confirm() {
    if (confirming.value) return
    // Whoever pays everything itself needs no credit.
    const unread = entered.radioChkValue === '2' ? undefined : creditSide.problem()
    if (unread) return showToast(unread)
    confirming.value = true
    // A phone's browser may leave the focus in the field when a button is tapped.
    settle()
    later(1000, handBack)
  }

  function handBack() {
    settle()
    const { factoryId, factoryName } = entered
    const isByFactory = otherPrice.value > 0
    if (isByFactory && isEmpty(factoryId)) {
      confirming.value = false
      return showToast('请选择工厂')
    }
    payChoice.set({
      radioChkValue: isByFactory ? '1' : '2',
      factoryId,
      factoryName,
      limitMoney: credit.data.value,
      orderMoney,
      otherPrice: otherPrice.value,
      selfPayMoney: selfPayMoney.value,
    })
    leaveTo(submitPage)
  }

  return {
    hasLines,
    credit,
    creditNotice: creditSide.notice,
    entered,
    orderMoney,
    limitMoney,
    selfPayMoney,
    confirming,
    settle,
    changeWay,
    confirm,
  }
}
