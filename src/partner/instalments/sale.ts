import { computed, shallowRef } from 'vue'
import { usePage } from '@/app/page'
import { showToast } from '@/app/ui'
import { useKeptValue } from '@/common/forms/draft'
import { useAction } from '@/common/records/action'
import { changedRecord } from '@/common/records/recordChange'
import { sameCode } from '@/common/values/codes'
import { isKnown } from '@/common/values/figures'
import { useRecord, type LoadedRecord } from '@/common/records/record'
import { brokenText, Refusal } from '@/common/requests/reply'
import type { WarrantyCard, InstalmentCheck } from '@/home/warranty/records'
import { createOrder, readMerchant, readRates } from './calls'
import { tellUnsold } from './check'
import { checkGoodsBarCode } from '@/home/warranty/calls'
import { paymentQuery, usePaymentNotice } from './payment'
import { accountOf, amountOf, orderFields, orderIn, termValues, type Term } from './records'

interface Payment {
  orderId: string | number
  payUrl: string
  amount: string | number
}

/** Nothing is sold by a record that could not be read: it is asked for again. */
const known = async <Data>(record: LoadedRecord<Data>) => record.data.value ?? (await record.read())

/**
 * Sells a battery in instalments: at most one order, then its payment.
 *
 * @param code the code on the battery's label
 */
export function useSale(card: WarrantyCard, code: string) {
  const { replacePage } = usePage()
  const { fgk_goods_sku: sku } = card
  const merchant = useRecord(readMerchant)
  const rates = useRecord(() => readRates(sku))
  const term = useKeptValue('sale', 3 as Term)
  const payment = shallowRef<Payment>()
  const action = useAction()

  const values = computed(() => termValues(rates.data.value ?? {}, term.value))
  const amount = computed(() => amountOf(rates.data.value ?? {}, term.value))
  /** What the shop has read, and told the car owner. */
  const offer = () => rates.data.value && JSON.stringify([amount.value, values.value])

  const openOrder = (orderId: unknown) => replacePage('/partner/pages/jdbt/detail', { orderId })

  /** Whether the battery can still be sold, on the account that sells it. */
  const check = async () => checkGoodsBarCode(accountOf(await known(merchant)).userId, code, sku)

  /** A reload or the battery's page can lead here once more after its sale. */
  function isForSale(found: InstalmentCheck) {
    if (sameCode(found.type, 0)) return true
    if (sameCode(found.type, 3) && orderIn(found)) openOrder(orderIn(found))
    else tellUnsold(found, brokenText)
    return false
  }

  function sell() {
    let fields: ReturnType<typeof orderFields>
    let found: InstalmentCheck | undefined
    return action.run({
      // Whatever was chosen then: a battery is sold once.
      record: changedRecord({
        name: `instalment sale of ${code}`,
        entered: { term: term.value },
        async read() {
          found = await check()
          return { type: found.type }
        },
        isDone: ({ type }) => sameCode(type, 3),
      }),
      async before() {
        if (!isForSale(found ?? (await check()))) return false
        // The page may have stood open for long.
        const told = offer()
        const [account, prices = {}] = await Promise.all([known(merchant), rates.read()])
        if (told && told !== offer()) throw new Refusal({ status: 0 }, '分期价格已有变化，请核对')
        fields = orderFields(card, account ?? {}, prices, term.value)
        if (isKnown(fields.amount)) return true
        showToast('未查询到该电池的分期价格，请稍后再试')
        return false
      },
      send: () => createOrder(fields),
      // Its order can be closed there, and the battery sold in other terms.
      changed: () => void isForSale(found!),
      overlay: '加载中~',
      async then(created) {
        const { orderId, payUrl } = created?.data || {}
        if (orderId && payUrl) payment.value = { orderId, payUrl, amount: fields.amount }
        // Its page shows the payment code too.
        else openOrder(orderId ?? orderIn(found ?? {}) ?? orderIn(await check()))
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
    values,
    payment,
    sell,
    selling: action.running,
    /** The car owner may still pay, and the shop close the order, on the order's page. */
    closePayment: () => openOrder(payment.value?.orderId),
  }
}
