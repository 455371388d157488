import { computed } from 'vue'
import { usePage } from '@/app/page'
import { useAction } from '@/common/records/action'
import { passes } from '@/common/forms/checks'
import { isSet, sameCode } from '@/common/values/codes'
import { useDraft } from '@/common/forms/draft'
import { useLostOrder } from '@/common/records/lostOrder'
import { useRecord } from '@/common/records/record'
import { chosenAddress } from '../addresses/records'
import { priceExchange, submitExchange, type ExchangeGoods } from './calls'

/** Prices an exchange for its address, and places it. */
export function useExchange(goods: ExchangeGoods) {
  const { replacePage, onShow } = usePage()
  const entered = useDraft('message', { orderMsg: '' })

  const record = useRecord(() => priceExchange(goods, chosenAddress.get()?.dOrderReceiverId ?? ''), { lazy: true })
  const priced = record.data
  // The address may have been changed in the meantime, and its freight with it: no former price counts.
  onShow(() => {
    priced.value = undefined
    void record.reload()
  })

  /** Without an answer nobody knows whether there is an address: only the backend's word asks for one. */
  const isWaiting = computed(() => ['waiting', 'lost'].includes(record.state.value))

  const action = useAction()
  // Whoever goes back to the mall and exchanges anew is warned too.
  const lost = useLostOrder('points', '/jsIndex/pages/home/index', () => ({ platform: 'SELF' }))

  function submit() {
    const order = priced.value
    if (!passes([[!order?.address, '请选择收货地址']])) return
    return action.run({
      ...lost.watching(submitExchange(goods, order!, entered.orderMsg)),
      ask: lost.isLost.value
        ? { title: '温馨提示', text: '上次提交的订单可能已生成，请先查看兑换记录。确定再次提交？' }
        : undefined,
      overlay: '提交中~',
      leaves: true,
      then(placed) {
        const { orderId, paysucc } = placed ?? {}
        // Placed, but nobody knows whether it is paid.
        if (!isSet(orderId)) return replacePage('/jsIndex/pages/integral/list', { platform: 'SELF' })
        replacePage(`/jsIndex/pages/integral/${sameCode(paysucc, 1) ? 'paySucc' : 'payFail'}`, { orderId })
      },
    })
  }

  return {
    entered,
    record,
    lost,
    /** Until the price has come, the address that was picked. */
    address: computed(() => (priced.value ? priced.value.address : chosenAddress.get())),
    isWaiting,
    isBusy: computed(() => action.running.value || isWaiting.value),
    submit,
  }
}
