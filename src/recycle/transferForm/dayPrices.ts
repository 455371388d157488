import { watch } from 'vue'
import { fillIn } from '@/common/forms/draft'
import { daysAgo } from '@/common/values/dates'
import type { PriceRuleRow } from '@/common/values/prices'
import { useRecordFor } from '@/common/records/recordFor'
import { sideRead } from '@/common/records/sideRead'
import { listIn } from '@/common/requests/reply'
import { readDayPrices } from './calls'
import { dayPricesOf, reportDay, type Entries } from './entries'
import type { OrderLines } from './orderLines'

/**
 * Prices a form's lines by its factory's list of the report day.
 *
 * @param priced follows each pricing
 */
export function useDayPrices(entries: Entries, orderLines: OrderLines, priced?: () => void) {
  const { entered, recordId } = entries
  const record = useRecordFor(
    () => dayPricesOf(entries),
    async () => {
      if (!recordId.value) return undefined
      // Midnight may pass before they come.
      const pricedFor = dayPricesOf(entries)
      return { pricedFor, rows: await readDayPrices(recordId.value, reportDay(entries)) }
    },
  )

  const side = sideRead(record, '价格')

  watch([record.data, orderLines.types.data, () => entered.isFilled], ([prices, types]) => {
    if (!prices || !types) return
    const price = () => {
      orderLines.price(prices.rows, prices.pricedFor)
      priced?.()
    }
    // The first price of stored lines is the page's own. After that "back" asks before the user's are lost.
    if (entered.lines.every(line => !line.pricedFor)) fillIn(entered, price)
    else price()
  })

  return {
    notice: side.notice,
    /** The prices that the receiver was chosen with that day; a stored order's factory comes without any. */
    async published(): Promise<PriceRuleRow[]> {
      const { priceList, pricedOn } = entered.target ?? {}
      return pricedOn === daysAgo(0) ? listIn(priceList) : ((await record.read())?.rows ?? [])
    },
    /** No line goes out at the price of another factory or day. */
    problem() {
      if (!orderLines.outdated().length) return undefined
      if (record.state.value === 'ready') {
        // Midnight has passed on the open form: nothing else would ask for the new day.
        record.data.value = undefined
        void record.reload()
      }
      return side.problem()
    },
  }
}
