import { ref, watch } from 'vue'
import { usePage } from '@/app/page'
import { showProblem } from '@/common/forms/checks'
import { partsText } from '../payment/question'
import { addCollectionOrder, resultQuery } from './calls'
import { noSeller, type Collection } from './collection'
import { useConfirmation } from './confirmation'
import type { CollectionOrderRecord } from './handOvers'
import { questionOf } from './lines'

/** Sends a collection. Whoever is owed money by the seller first states in a dialog how much of it is repaid. */
export function useSubmission(collection: Collection) {
  const { form, action, lost, repayment } = collection
  const { query, replacePage } = usePage<{ orderId: string }>()
  const confirmation = useConfirmation(form)

  const asksRepayment = ref(false)
  // The way to the list lies behind the dialog.
  watch(lost.isLost, isLost => isLost && (asksRepayment.value = false))

  function placeOrder() {
    const behind = collection.problem()
    if (behind) asksRepayment.value = false
    const wrong = behind || repayment.problem()
    if (wrong) return showProblem(wrong)
    const order = collection.fields()
    const direct: CollectionOrderRecord = {
      ...order,
      ...repayment.fields(),
      ...(query.orderId && { purchaseType: 2, purchaseOrderId: query.orderId }),
    }
    return action.run({
      ...addCollectionOrder(direct),
      ask:
        partsText({ total: form.totals.value.allPrice, repaid: direct.hkAmount }) +
        questionOf(form.totals.value, collection.usesCards.value ? 'collection' : undefined),
      overlay: '提交中',
      async before() {
        if (await confirmation.takesOver(order)) return false
        await form.sameDay?.()
      },
      done: '提交成功',
      leaves: true,
      then(created) {
        form.ordered(created?.orderId, order)
        replacePage('/recycle/pages/batchDeliveryFWS/submitSuccess', resultQuery(created))
      },
    })
  }

  async function submit() {
    if (!form.entered.party) return showProblem(noSeller)
    if (!(await form.campaign.isSettled())) return
    if (!repayment.isAsked.value) return placeOrder()
    repayment.cutToMost()
    asksRepayment.value = true
  }

  return { asksRepayment, submit, placeOrder }
}
