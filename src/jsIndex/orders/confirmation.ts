import { computed } from 'vue'
import { usePage } from '@/app/page'
import { useRecord } from '@/common/records/record'
import { chosenAddress, type ReceiverAddress } from '../addresses/records'
import type { PointsOrderGoods } from './records'

/** An order that has not gone out yet. */
interface OrderDraft {
  address?: ReceiverAddress
  goods: PointsOrderGoods[]
}

/** Reads an order whenever its page shows: its address may have been changed in the meantime, and the freight with it. */
export function useConfirmation<Order extends OrderDraft>(read: () => Promise<Order | undefined>) {
  const { onShow } = usePage()
  const record = useRecord(read, { lazy: true })
  const order = record.data
  onShow(() => {
    order.value = undefined
    void record.reload()
  })

  return {
    record,
    order,
    /** Until the order has come, the address that was picked. */
    address: computed(() => (order.value ? order.value.address : chosenAddress.get())),
    /** Without an answer nobody knows whether there is an address: only the backend's word asks for one. */
    isWaiting: computed(() => ['waiting', 'lost'].includes(record.state.value)),
  }
}

export type Confirmation = ReturnType<typeof useConfirmation>
