import { ref } from 'vue'
import { usePage } from '@/app/page'
import { showToast } from '@/app/ui'
import { useAction } from '@/common/records/action'
import { typedAmount } from '@/common/forms/typedAmount'
import { problemOf, showProblem } from '@/common/forms/checks'
import { isSet } from '@/common/values/codes'
import { useDraft, useKept } from '@/common/forms/draft'
import { useLostOrder } from '@/common/records/lostOrder'
import { cutTo } from '@/common/values/numbers'
import { quietly } from '@/common/requests/quietly'
import { messageOf } from '@/common/requests/reply'
import { readCreditLines } from '@/recycle/carOwner/calls'
import { chosenCreditLine, type CreditLineChoice } from '@/recycle/carOwner/creditLines'
import { createPurchase } from './calls'
import {
  checksOf,
  hasWeight,
  isBatteryCount,
  noWeightText,
  overLimitText,
  weightOf,
  type GoodsType,
  type PurchaseEntry,
} from './rules'

const emptyEntry: PurchaseEntry = { type: null, count: '', weight: '', amount: '', remark: '' }

const keyOf = ({ gcId, jzzydId, fwsId }: CreditLineChoice) => [gcId, jzzydId, fwsId].join()

/** The form with which a shop buys from a car owner on the chosen credit line. */
export function usePurchase(line: () => CreditLineChoice) {
  const page = usePage()
  const action = useAction()
  const lost = useLostOrder('bought')
  const entry = useDraft('purchase', { ...emptyEntry })
  /** The credit line that it is entered for. */
  const chosen = useKept('line', { key: '', wasCovered: false })
  const showsLimit = ref(false)

  function empty() {
    Object.assign(entry, emptyEntry)
    chosen.key = keyOf(line())
  }

  /** The last purchase has taken from the credit. */
  async function readCredit() {
    const key = keyOf(line())
    const fresh = (await quietly(readCreditLines()))?.find(each => keyOf(each) === key)
    if (fresh && keyOf(line()) === key) chosenCreditLine.set(fresh)
  }

  // Back from another page the next car owner is served, unless the user only went to look for a missing order.
  page.onHide(cause => (chosen.wasCovered = cause === 'covered'))
  page.onShow(first => {
    if (chosen.key !== keyOf(line()) || (chosen.wasCovered && !lost.isLost.value)) empty()
    if (!first) void readCredit()
    chosen.wasCovered = false
  })

  function weigh() {
    if (entry.type && entry.count) entry.weight = weightOf(entry.type, entry.count)
  }

  function setType(type: GoodsType) {
    entry.type = type
    if (hasWeight(type)) return weigh()
    entry.weight = ''
    showToast(noWeightText)
  }

  function setCount(text: string) {
    // Where the first digit is deleted, another one may follow.
    const isCorrected = text.startsWith('0') && text.length < entry.count.length
    entry.count = isBatteryCount(text) || isCorrected ? text : ''
    if (entry.count) weigh()
    else showToast('只能输入正整数')
  }

  function submit() {
    const problem = problemOf(checksOf(entry, line()))
    if (problem === overLimitText) showsLimit.value = true
    if (problem) return showProblem(problem)

    const price = cutTo(entry.amount)
    return action.run({
      ...createPurchase(entry, line()),
      overlay: '提交中',
      then(created, reply) {
        const { imgId, outId } = created ?? {}
        empty()
        if (isSet(imgId)) return page.openPage('/recycle/pages/batchDeliveryFWS/qrCode', { imgId, price, outId })
        // The list's "确认支付" shows the code.
        showToast((reply && messageOf(reply)) || '订单已创建')
        lost.openList()
      },
    })
  }

  return {
    entry,
    showsLimit,
    sending: action.running,
    lost,
    setType,
    setCount,
    setAmount: (text: string) => void (entry.amount = typedAmount(text)),
    submit,
  }
}
