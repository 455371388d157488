import { sameCode, splitCodes } from '@/common/values/codes'
import { sum } from '@/common/values/numbers'
import { hasBarcode, sameBarcode } from '@/common/trade/batteryCode'
import type { SfaOrderLine } from '../orders/records'

/** A battery that is scanned for an order and not delivered yet. */
export interface PendingRow {
  orderGoodsId: SfaOrderLine['orderGoodsId']
  barcode: string
  goodsSku: string
  goodsModel?: string
}

/** A battery as the backend knows its code. */
export interface Battery {
  barcode: string
  goodsSku: string
  goodsName?: string
  goodsModel?: string
}

export const scannedTwice = '此电池已扫描，请勿重复扫描'
export const nothingScanned = '您还未扫描，点击“电池扫码”扫码吧！'

const partsOf = (list: string | undefined) => splitCodes(list).filter(Boolean)

export const openLines = (lines: SfaOrderLine[]) => lines.filter(line => Number(line.freeCount) > 0)

/** How many batteries these lines still wait for. */
export const freeCountOf = (lines: SfaOrderLine[]) => sum(...openLines(lines).map(line => line.freeCount)).toNumber()

const linesOfSku = (lines: SfaOrderLine[], sku: string) =>
  openLines(lines).filter(line => partsOf(line.goodsSku).includes(String(sku)))

/** All that ever went out on the order, also what has come back. */
export const sentCodes = (lines: SfaOrderLine[]) => lines.flatMap(line => partsOf(line.barcode))

/** A battery whose after-sales case is through may be delivered again. */
export const deliveredCodes = (lines: SfaOrderLine[]) =>
  lines.flatMap(line => {
    const [claimed, inAudit] = [line.afterSaleBarcode, line.afterSaleCountAuditBarcode].map(partsOf)
    return partsOf(line.barcode).filter(code => !hasBarcode(claimed, code) || hasBarcode(inAudit, code))
  })

export const isPending = (rows: PendingRow[], barcode: string) => rows.some(row => sameBarcode(row.barcode, barcode))

/**
 * Rows that were put aside, each once, without those that are delivered by now or that no open line waits for. One whose
 * line is full by now goes on another of its goods.
 */
export function restorable(lines: SfaOrderLine[], saved: PendingRow[]) {
  const delivered = deliveredCodes(lines)
  const rows: PendingRow[] = []
  for (const { orderGoodsId, barcode, goodsSku } of saved) {
    const open = linesOfSku(lines, goodsSku)
    const line = open.find(each => sameCode(each.orderGoodsId, orderGoodsId)) ?? open.at(-1)
    if (line && barcode && !isPending(rows, barcode) && !hasBarcode(delivered, barcode))
      rows.push({ orderGoodsId: line.orderGoodsId, barcode: String(barcode), goodsSku, goodsModel: line.goodsModel })
  }
  return rows
}

/** What was scanned and removed on this phone since it read the saved rows. */
export interface ScanEdits {
  added: PendingRow[]
  removed: string[]
}

export function withEdits(saved: PendingRow[], { added, removed }: ScanEdits) {
  const left = saved.filter(row => !hasBarcode(removed, row.barcode))
  return [...left, ...added.filter(row => !isPending(left, row.barcode))]
}

/** Where several open lines list the SKU, the battery goes on one that has room. */
export function rowFor(lines: SfaOrderLine[], rows: PendingRow[], { barcode, goodsSku, goodsModel }: Battery) {
  const candidates = linesOfSku(lines, goodsSku).reverse()
  const hasRoom = (line: SfaOrderLine) =>
    rows.filter(row => sameCode(row.orderGoodsId, line.orderGoodsId)).length < Number(line.freeCount)
  return { orderGoodsId: (candidates.find(hasRoom) ?? candidates[0])?.orderGoodsId, barcode, goodsSku, goodsModel }
}

/** Whose store of unconfirmed scans holds the code. */
export type HeldBy = 'nobody' | 'thisOrder' | 'otherOrder'

interface Delivery {
  lines: SfaOrderLine[]
  rows: PendingRow[]
  delivered: string[]
}

/** Why a battery can't join the pending rows, or nothing. */
export function scanProblem({ lines, rows, delivered }: Delivery, battery: Battery, heldBy: HeldBy) {
  const { barcode, goodsSku, goodsModel, goodsName = '' } = battery
  const ofSku = linesOfSku(lines, goodsSku)
  if (heldBy !== 'thisOrder' && hasBarcode(delivered, barcode)) return '订单中此电池已经配送完成，请勿重复配送'
  if (isPending(rows, barcode)) return scannedTwice
  if (!ofSku.length) return `订单不存在该条码对应的产品${goodsName ? `，该条码对应产品【${goodsName}】` : ''}`
  // It was counted when it was saved. So the rows may exceed a limit, which then stays reached.
  if (heldBy === 'thisOrder') return

  const tooMany = '扫码数量超过未配送数量，无法添加'
  const tooManyOfGoods = `该条码匹配的产品【${goodsName ?? ''}】${tooMany}`
  if (rows.filter(row => sameCode(row.goodsSku, goodsSku)).length >= freeCountOf(ofSku)) return tooManyOfGoods
  if (heldBy === 'otherOrder') return

  const isOfModel = (each: { goodsModel?: string }) => sameCode(each.goodsModel, goodsModel)
  const modelLimit = freeCountOf(lines.filter(isOfModel))
  if (modelLimit && rows.filter(isOfModel).length >= modelLimit) return tooManyOfGoods
  if (rows.length >= freeCountOf(lines)) return tooMany
}

export function confirmQuestion(lines: SfaOrderLine[], count: number) {
  const left = freeCountOf(lines) - count
  return `是否确认扫码这${count}只电池${left > 0 ? `？（订单还有${left}只未扫码）` : ''}`
}
