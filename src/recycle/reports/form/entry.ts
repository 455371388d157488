import { driversOf, goodsOf, sentDriver, type Id, type ReportSupplierEntry } from '../records'
import { emptyGoods, type GoodsLine } from './goods'
import { emptyVehicle, vehicleFields } from './vehicles'

/** A supplier's entry as a form holds it: nothing is missing, and there is a card of each kind. */
export function entryToEdit(from: ReportSupplierEntry = {}, fields = vehicleFields) {
  const goods = goodsOf(from).map((line): GoodsLine => ({
    bbgWeight: String(line.bbgWeight ?? ''),
    bbgType: line.bbgType ?? '',
    bbgIsCar: line.bbgIsCar ?? '',
    bbgPrice: line.bbgPrice ?? '',
  }))
  const vehicles = driversOf(from).map(line => sentDriver(line))
  return {
    supplierId: (from.supplierId ?? '') as Id,
    supplierName: from.supplierName ?? '',
    willArrivalTime: from.willArrivalTime ?? '',
    settlementName: from.settlementName ?? '',
    settlementBankName: from.settlementBankName ?? '',
    settlementBankNo: from.settlementBankNo ?? '',
    settlementTaxNo: from.settlementTaxNo ?? '',
    settlementInvoiceType: from.settlementInvoiceType ?? '',
    bbStartSendAddr: from.bbStartSendAddr ?? '',
    bbSupplierGoodsInfoJson: goods.length ? goods : [emptyGoods()],
    bbSupplierDriverInfoJson: vehicles.length ? vehicles : [emptyVehicle(fields)],
  }
}

export type EditedEntry = ReturnType<typeof entryToEdit>

/** A copy that later typing leaves alone, without the fields that the form does not have. */
export function copyOf(entry: EditedEntry, ...without: (keyof EditedEntry)[]): ReportSupplierEntry {
  const copy = JSON.parse(JSON.stringify(entry))
  for (const name of without) delete copy[name]
  return copy
}
