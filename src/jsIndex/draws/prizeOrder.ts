import { computed } from 'vue'
import { usePage } from '@/app/page'
import { showDialog } from '@/app/ui'
import { useAction, type Change } from '@/common/records/action'
import { isSet, sameCode } from '@/common/values/codes'
import { useRecord } from '@/common/records/record'
import { listIn } from '@/common/requests/reply'
import { readAddresses } from '../addresses/calls'
import { chosenAddress } from '../addresses/records'
import { callOrders, readPointsOrder } from '../orders/calls'
import type { PointsOrderDetail } from '../orders/records'

/** Waits for an address. */
const unsubmitted = 15

const stateOf = (detail: PointsOrderDetail | undefined) => detail?.orderdto?.orderStatus

/** A prize order with the address it would go to: the one picked last, while it exists. */
async function readPrizeOrder(orderId: string) {
  const detail = orderId ? await readPointsOrder(orderId) : undefined
  if (!detail?.orderdto) return undefined
  const { dealerId = '' } = detail.orderdto
  const addresses = dealerId ? await readAddresses(dealerId) : []
  const held = chosenAddress.get()?.dOrderReceiverId
  return {
    dealerId,
    state: stateOf(detail),
    goods: listIn(detail.orderGoods).map(goods => ({ ...goods, skuInfo: goods.gsSkuInfo })),
    address: addresses.find(({ dOrderReceiverId }) => sameCode(dOrderReceiverId, held)) ?? addresses.at(0),
  }
}

type PrizeOrder = NonNullable<Awaited<ReturnType<typeof readPrizeOrder>>>

const submitPrizeOrder = (
  orderId: string,
  { dealerId, state, address }: PrizeOrder,
): Change<{ orderId?: string | number }> => ({
  // Without the address: an order that went out once is done, wherever it goes.
  key: ['prize order', orderId],
  send: () =>
    callOrders('submitIntegralDrawOrder', {
      currentUserId: dealerId,
      currentReceiveId: address?.dOrderReceiverId,
      orderId,
    }),
  async isDone() {
    const now = stateOf(await readPointsOrder(orderId))
    return isSet(now) && !sameCode(now, unsubmitted)
  },
  heldBefore: !sameCode(state, unsubmitted),
})

/** Gives a prize its address. */
export function usePrizeOrder(orderId: string) {
  const { openPage, replacePage, onShow } = usePage()
  const record = useRecord(() => readPrizeOrder(orderId), { lazy: true })
  const order = record.data
  // The address may have been changed in the meantime: nothing goes to the former one.
  onShow(() => {
    order.value = undefined
    void record.reload()
  })

  const { run, running } = useAction()

  async function submitOrder() {
    if (!order.value) return
    if (!order.value.address) {
      if (await showDialog({ text: '请选择收货地址', showCancel: false }))
        openPage('/jsIndex/pages/integral/deliveryEdit', { rid: '0', todo: 'select' })
      return
    }
    await run({
      ...submitPrizeOrder(orderId, order.value),
      overlay: '提交中~',
      leaves: true,
      then: placed => replacePage('/jsIndex/pages/integral/paySucc', { orderId: placed?.orderId || orderId }),
    })
  }

  return { record, order, isBusy: computed(() => running.value || !order.value), submitOrder }
}
