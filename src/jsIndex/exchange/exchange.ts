import { computed } from 'vue'
import { usePage } from '@/app/page'
import { useAction } from '@/common/records/action'
import { useLostOrder } from '@/common/records/lostOrder'
import { checkOf, passes } from '@/common/forms/checks'
import { isSet, sameCode } from '@/common/values/codes'
import { useDraft } from '@/common/forms/draft'
import { Refusal } from '@/common/requests/reply'
import { chosenAddress } from '../addresses/records'
import { useConfirmation } from '../orders/confirmation'
import {
  exchangeList,
  priceExchange,
  submitExchange,
  newExchange,
  type ExchangeGoods,
  type PricedExchange,
} from './calls'

/** Prices an exchange for the address picked last. One that has been deleted is forgotten: the default one takes its place. */
async function priceForAddress(goods: ExchangeGoods) {
  const chosen = chosenAddress.get()
  const priced = await priceExchange(goods, chosen?.dOrderReceiverId ?? '')
  if (!chosen || !priced || priced.address) return priced
  // Another one may have been picked meanwhile.
  if (chosenAddress.get() === chosen) chosenAddress.clear()
  return priceExchange(goods, '')
}

/** Prices an exchange for its address, and places it. */
export function useExchange(goods: ExchangeGoods) {
  const { replacePage } = usePage()
  const entered = useDraft('message', { orderMsg: '' })
  const confirmation = useConfirmation(() => priceForAddress(goods))
  const { record, order, isWaiting } = confirmation

  const action = useAction(record.reload)
  const lost = useLostOrder(
    'exchanges',
    () => ({ platform: 'SELF' }),
    () => newExchange,
  )

  /** The page may have stood open for long. */
  async function checkPrice({ payable, address }: PricedExchange) {
    const now = await record.read()
    if (now?.payable !== payable || !sameCode(now.address?.dOrderReceiverId, address?.dOrderReceiverId))
      throw new Refusal({ status: 0 }, '积分或收货地址已有变化，请核对')
  }

  function submit() {
    const priced = order.value
    const isComplete = passes([checkOf(priced ? '' : record.problem.value), [!priced?.address, '请选择收货地址']])
    if (!isComplete) return
    const change = submitExchange(goods, priced!, entered.orderMsg)
    return action.run({
      ...change,
      async before() {
        await change.before?.()
        await checkPrice(priced!)
      },
      overlay: '提交中~',
      leaves: true,
      then(placed) {
        const { orderId, paysucc } = placed ?? {}
        // Placed, but nobody knows whether it is paid.
        if (!isSet(orderId)) return replacePage(exchangeList)
        replacePage(`/jsIndex/pages/integral/${sameCode(paysucc, 1) ? 'paySucc' : 'payFail'}`, { orderId })
      },
    })
  }

  return { entered, confirmation, lost, isBusy: computed(() => action.running.value || isWaiting.value), submit }
}
