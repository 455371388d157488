/*
 * Handles a dealer's battery stock: scanning a battery or carton, saving what was scanned, and
 * listing batteries with their trail. The scans just describe a battery; save passes the codes to
 * stockIn. The list is read from world.newBatteries, which the trail uses too.
 */
import { listField } from '../../oldBatteries/fields'
import { cutPage, noBody, ok, okBody, type Area } from '../../practice'
import { answer, fits, isFound } from '../../sales/answer'
import { unknownCode } from '../../sales/batteries'
import { dealerOf, isManagerId } from '../../sales/dealers'
import { goodsOfCode } from '../../sales/goods'
import { noDealer } from '../../sales/placing'
import { cartons, scanRow, stockIn, stockRow, trailOf } from '../../sales/stock'

const scanBattery = answer(({ barcode, dealerId }, world) => {
  if (!dealerOf(world, dealerId)) return noDealer
  return goodsOfCode(barcode) ? ok(scanRow(world, barcode)) : unknownCode
})

/** A bare battery code, as it is typed, counts as a carton of one. */
const scanCarton = answer(({ barcode, dealerId }, world) => {
  if (!dealerOf(world, dealerId)) return noDealer
  // A carton code is tried first, then the text as a battery code. If neither is known the result
  // is falsy and the refusal follows.
  const codes = cartons.get(barcode) ?? (goodsOfCode(barcode) && [barcode])
  return codes ? ok(codes.map(code => scanRow(world, code))) : '未查询到该箱码'
})

const save = answer(({ inStorageDealerId, inStorageGoodsJson }, world) => {
  const dealer = dealerOf(world, inStorageDealerId)
  if (!dealer) return noDealer
  // The set drops repeated codes, and String makes 123 and '123' count as one. An unreadable list
  // gives an empty set, and so the same refusal as an empty one.
  const codes = new Set(listField<{ barCode: string }>(inStorageGoodsJson)?.map(row => String(row.barCode)))
  return codes.size ? ok(stockIn(world, dealer, [...codes])) : '请先扫描电池条码'
})

/** Whatever passed through a dealer's stock; a manager sees that of all. */
const list = answer((fields, world) => {
  // The same field may carry a dealer's or a manager's id. The dealer is tried first, and a
  // missing id then means a manager.
  const id = dealerOf(world, fields.dealerId)?.id
  if (!id && !isManagerId(world, fields.dealerId)) return noDealer
  // A battery stays listed for earlier holders too, since holderIds is searched as a whole. The
  // month is a prefix: '2026-11' keeps '2026-11-08 10:20:30', and none keeps all. Rows are sorted
  // newest first before paging.
  const rows = [...world.newBatteries.values()]
    .filter(({ holderIds }) => (id ? holderIds.includes(id) : holderIds.length > 0))
    .map(battery => stockRow(world, battery))
    .filter(
      row =>
        row.lastStorageTime.startsWith(fields.yearMonth ?? '') &&
        fits(fields.goodsStatus, row.goodsStatus) &&
        fits(fields.goodsBarCode, row.goodsBarCode) &&
        isFound(fields.keyName, [row.goodsBarCode, row.goodsSpec, row.lastScanFWS, row.lastScanZDS]),
    )
    .sort((one, other) => other.lastStorageTime.localeCompare(one.lastStorageTime))
  return ok(cutPage(rows, fields), { total: rows.length })
})

export default {
  title: '新电池订单',
  after: ['sales/records'],
  nested: ['sfa goodsStorage/getGoodsStorageScanLog'],
  endpoints: {
    'sfa goodsStorage/scanBarcodeGoods': scanBattery,
    'sfa goodsStorage/scanBarcodeGoodsList': scanCarton,
    'sfa goodsStorage/saveGoodsStorageInfo': save,
    'sfa goodsStorage/getGoodsStorageList': list,
    'sfa goodsStorage/getGoodsStorageScanLog': ({ fields }, { newBatteries }) => {
      // Not built with answer like the others: it replies through okBody or noBody, and its
      // endpoint is also named under nested.
      const battery = newBatteries.get(fields.barcode)
      return battery ? okBody(trailOf(battery)) : noBody('未查询到该电池的流转记录')
    },
  },
} satisfies Area
