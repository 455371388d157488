import { computed, ref, shallowRef } from 'vue'
import { usePage } from '@/app/page'
import { showToast } from '@/app/ui'
import { useAction } from '@/common/records/action'
import { sameCode } from '@/common/values/codes'
import { useRecord, type LoadedRecord } from '@/common/records/record'
import type { WarrantyCard } from '@/home/warranty/records'
import { createOrder, readMerchant, readRates } from './calls'
import { checkGoodsBarCode } from './check'
import { paymentQuery, usePaymentNotice } from './payment'
import { accountOf, amountOf, isGiven, orderFields, termValues, type Term } from './records'

interface Payment {
  orderId: string | number
  payUrl: string
  amount: string | number
}

/** Nothing is sold by a record that could not be read: it is asked for again. */
const known = async <Data>(record: LoadedRecord<Data>) => record.data.value ?? (await record.read())

/** Sells a battery in instalments: at most one order, then its payment. */
export function useSale(card: WarrantyCard) {
  const { replacePage } = usePage()
  const { batteryBatchNumber: barCode = '', fgk_goods_sku: sku } = card
  const merchant = useRecord(readMerchant)
  const rates = useRecord(() => readRates(sku))
  const term = ref<Term>(3)
  const payment = shallowRef<Payment>()
  const action = useAction()

  const openOrder = (orderId: unknown) => replacePage('/partner/pages/jdbt/detail', { orderId })

  /** The battery's order on the account that sells it. */
  async function findOrder() {
    const { type, order } = await checkGoodsBarCode(accountOf(await known(merchant)).userId, barCode, sku)
    return sameCode(type, 3) ? (order || {}).orderId : undefined
  }

  function sell() {
    let fields: ReturnType<typeof orderFields>
    let found: string | number | undefined
    return action.run({
      // Whatever was chosen then: a battery is sold once.
      key: ['createOrder', barCode],
      async before() {
        const [account, prices = {}] = await Promise.all([known(merchant), known(rates)])
        fields = orderFields(card, account ?? {}, prices, term.value)
        if (!isGiven(fields.amount)) {
          showToast('未查询到该电池的分期价格，请稍后再试')
          return false
        }
        // A reload or the battery's page can lead here once more after its sale.
        found = await findOrder()
        if (found) openOrder(found)
        return !found
      },
      send: () => createOrder(fields),
      isDone: async () => Boolean((found = await findOrder())),
      overlay: '加载中~',
      async then(created) {
        const { orderId, payUrl } = created?.data || {}
        if (orderId && payUrl) payment.value = { orderId, payUrl, amount: fields.amount }
        // Its page shows the payment code too.
        else openOrder(orderId ?? found ?? (await findOrder()))
      },
    })
  }

  usePaymentNotice(
    () => payment.value?.orderId,
    paid => replacePage('/partner/pages/jdbt/paymentSuccess', paymentQuery(paid)),
    false,
  )

  return {
    merchant,
    rates,
    term,
    values: computed(() => termValues(rates.data.value ?? {}, term.value)),
    amount: computed(() => amountOf(rates.data.value ?? {}, term.value)),
    payment,
    sell,
    selling: action.running,
    /** The car owner may still pay, and the shop close the order, on the order's page. */
    closePayment: () => openOrder(payment.value?.orderId),
  }
}
