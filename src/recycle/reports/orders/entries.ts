import { dateText } from '@/common/values/dates'
import { exact } from '@/common/values/numbers'
import { driversOf, goodsOf, sentDriver, type ReportSupplierEntry } from '../records'

// The supplier entries of a "一单一议" order.

const textsOf = (values: unknown[]) => values.map(value => String(value ?? '').trim()).join('|')

/** Who delivers what, when and how, and who is paid, however the backend writes days and numbers. */
const deliveryOf = (entry: ReportSupplierEntry) =>
  JSON.stringify([
    String(entry.supplierId),
    dateText(entry.willArrivalTime),
    goodsOf(entry)
      .map(line => `${line.bbgType} ${exact(line.bbgWeight).toFixed()}`)
      .sort(),
    driversOf(entry)
      .map(line => textsOf(Object.values(sentDriver(line))))
      .sort(),
    textsOf([entry.bbStartSendAddr, entry.settlementInvoiceType]),
    textsOf([entry.settlementName, entry.settlementBankName, entry.settlementBankNo]),
  ])

/**
 * The new entries that an order does not have yet. Equal entries are allowed, so each counts once.
 *
 * @param known the ids of those that it had before
 */
export function notAmong(added: ReportSupplierEntry[], stored: ReportSupplierEntry[], known: string[] = []) {
  const deliveries = stored.filter(({ id }) => !known.includes(String(id))).map(deliveryOf)
  return added.filter(entry => {
    const at = deliveries.indexOf(deliveryOf(entry))
    if (at >= 0) deliveries.splice(at, 1)
    return at < 0
  })
}
