/*
 * Shows a won prize's order with the address it would go to, and submits it with that address.
 * Each time the page shows, the confirmation reads the order and the dealer's addresses anew, and
 * an order that is already submitted leads on to its detail page. Submitting takes dealer and
 * address from the order last read, then leaves for the success page.
 */
import { changedRecord } from '@/common/records/recordChange'
import { computed } from 'vue'
import { usePage } from '@/app/page'
import { showDialog } from '@/app/ui'
import { useAction } from '@/common/records/action'
import { isKnown } from '@/common/values/figures'
import { sameCode } from '@/common/values/codes'
import { listIn } from '@/common/requests/reply'
import { readAddresses } from '../addresses/calls'
import { chosenAddress } from '../addresses/records'
import { callOrders, orderInState, readPointsOrder } from '../orders/calls'
import { useConfirmation } from '../orders/confirmation'
import { orderStates } from '../orders/records'

/** A prize order with the address it would go to: the one picked last, while it exists. */
async function readPrizeOrder(orderId: string) {
  // An empty orderId makes no request and ends like an order that was not found: with undefined.
  const { orderdto, orderGoods } = (orderId && (await readPointsOrder(orderId))) || {}
  if (!orderdto) return undefined
  const { dealerId = '', orderStatus } = orderdto
  const addresses = dealerId ? await readAddresses(dealerId) : []
  // A picked address that is not in the dealer's list gives way to the first one there; with an
  // empty list the address stays undefined, and submit asks for one.
  const held = chosenAddress.get()?.dOrderReceiverId
  return {
    dealerId,
    isSubmitted: isKnown(orderStatus) && !sameCode(orderStatus, orderStates.unsubmitted),
    goods: listIn(orderGoods).map(goods => ({ ...goods, skuInfo: goods.gsSkuInfo })),
    address: addresses.find(({ dOrderReceiverId }) => sameCode(dOrderReceiverId, held)) ?? addresses.at(0),
  }
}

const submitPrizeOrder = (orderId: string, currentUserId: string, currentReceiveId: string) => ({
  record: changedRecord({
    ...orderInState({ orderId, orderStatus: orderStates.unsubmitted }),
    entered: { currentReceiveId },
    // Replaces the check of orderInState, which never counts a change as done. Here a receiver's
    // name on the stored order is the proof.
    isDone: (now: { isAddressed: boolean }) => now.isAddressed,
  }),
  send: () =>
    callOrders<{ orderId?: string | number }>('submitIntegralDrawOrder', { currentUserId, currentReceiveId, orderId }),
})

/** Gives a prize its address. */
export function usePrizeOrder(orderId: string) {
  const { openPage, replacePage } = usePage()
  const confirmation = useConfirmation(async () => {
    const found = await readPrizeOrder(orderId)
    // It has its address: there is nothing left to confirm.
    if (found?.isSubmitted) replacePage('/jsIndex/pages/integral/detail', { orderId })
    return found
  })
  const { record, order } = confirmation

  const { run, running } = useAction(record.reload)

  async function submit() {
    if (!order.value) return
    const { dealerId, address } = order.value
    if (!address) {
      // The address page opens only after the dialog is confirmed. Nothing is sent on this path.
      if (await showDialog({ text: '请选择收货地址', showCancel: false }))
        openPage('/jsIndex/pages/integral/deliveryEdit', { rid: '0', todo: 'select' })
      return
    }
    await run({
      ...submitPrizeOrder(orderId, dealerId, address.dOrderReceiverId),
      overlay: '提交中~',
      leaves: true,
      then: placed => replacePage('/jsIndex/pages/integral/paySucc', { orderId: placed?.orderId || orderId }),
    })
  }

  return { confirmation, isBusy: computed(() => running.value || !order.value), submit }
}
