import { dateText } from '@/common/values/dates'
import { exact } from '@/common/values/numbers'
import {
  driversOf,
  goodsOf,
  sentDriver,
  settledFigure,
  type ReportGoodsLine,
  type ReportOrderHead,
  type ReportSupplierEntry,
} from '../records'

// The supplier entries of a "一单一议" order.

/** What the editor needs of the order: whose prices, and of which day. */
export const editorInfo = (order: ReportOrderHead) => ({
  factoryId: order.bbFactoryId,
  reportId: order.bbReportId,
  bbAddTime: String(order.bbAddTime ?? '').slice(0, 10),
})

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

/** The new entries that are not among those which have arrived. Equal entries are allowed, so each counts once. */
export function notAmong(added: ReportSupplierEntry[], arrived: ReportSupplierEntry[]) {
  const deliveries = arrived.map(deliveryOf)
  return added.filter(entry => {
    const at = deliveries.indexOf(deliveryOf(entry))
    if (at >= 0) deliveries.splice(at, 1)
    return at < 0
  })
}

const settledFields = [
  ['waterPercentage', '除水率'],
  ['finalWeight', '实际结算重量（吨）'],
  ['goodsPrice', '实际回收单价（吨）'],
  ['hybridFine', '混装罚款（元）'],
  ['btPrice', '联单补贴（元）'],
  ['finalAmount', '实际结算金额'],
] as const

/** What the factory has settled of a line so far. */
export const settledRows = (line: ReportGoodsLine) =>
  settledFields.map(([name, label]) => ({ label, value: settledFigure(line[name]) })).filter(row => row.value)
