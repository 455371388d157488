import type { Check } from '@/common/forms/checks'
import { sameCode } from '@/common/values/codes'
import { exact } from '@/common/values/numbers'
import { hasBarcode } from '@/common/trade/batteryCode'
import { codesIn } from './records'

type Figure = number | string

/** A line of the order with what after-sales has taken of it so far. */
export interface ClaimableGoods {
  orderGoodsId: Figure
  goodsName?: string
  goodsCount?: Figure
  sendCount?: Figure
  /** Warranty cards made out on the line. */
  zbcardCount?: Figure
  afterSaleCount?: Figure
  /** Codes joined by ",": in after-sales, under audit, and delivered but not in after-sales. */
  barcodeAfterSale?: string
  barcodeAfterSaleAudit?: string
  barcodeNotAFT?: string
}

export interface OfferedCode {
  barcode: string
  check: boolean
}

/** What is entered, by the line's id: the typed count of undelivered batteries, and the codes of delivered ones. */
export interface Entries {
  counts: Record<string, string>
  codes: Record<string, string[]>
}

export interface ApplicationLine {
  orderGoodsId: Figure
  goodsName: string
  /** An entry whose `most` is 0 is not offered. */
  undelivered: { most: number; count: number }
  delivered: { most: number; count: number; codes: OfferedCode[] }
}

const countOf = (value: Figure | undefined) => Math.max(0, exact(value).toNumber())

export const tickedCodes = (codes: OfferedCode[]) => codes.filter(code => code.check).map(code => code.barcode)

const noEntries: Entries = { counts: {}, codes: {} }

/** The entries may be older than the line: what it no longer offers does not count. */
export function applicationLine(goods: ClaimableGoods, entries = noEntries): ApplicationLine {
  const { orderGoodsId, goodsName } = goods
  const sent = countOf(goods.sendCount)
  const returned = codesIn(goods.barcodeAfterSale).length
  const withdrawn = countOf(countOf(goods.afterSaleCount) - returned)
  const toDeliver = countOf(countOf(goods.goodsCount) - countOf(goods.zbcardCount) - sent - withdrawn)
  const kept = countOf(sent - returned)

  const underAudit = codesIn(goods.barcodeAfterSaleAudit)
  const chosen = entries.codes[orderGoodsId] ?? []
  const codes = codesIn(kept ? goods.barcodeNotAFT : '')
    .filter(code => !hasBarcode(underAudit, code))
    .map(code => ({ barcode: code, check: chosen.includes(code) }))

  return {
    orderGoodsId,
    goodsName: goodsName ?? '',
    undelivered: { most: toDeliver, count: toDeliver && countOf(entries.counts[orderGoodsId]) },
    delivered: { most: kept, count: tickedCodes(codes).length, codes },
  }
}

/** What the lines offer, whatever is entered, and in whatever order they and their codes come. */
export const offersOf = (list: ApplicationLine[]) =>
  list
    .map(({ orderGoodsId, undelivered, delivered }) =>
      [orderGoodsId, undelivered.most, delivered.most, ...delivered.codes.map(code => code.barcode).sort()].join(' '),
    )
    .sort()

/** The whole number that a typed text begins with, without leading zeros. */
export const wholeNumberIn = (text: string) => /^0*(\d+)/.exec(text.trim())?.[1] ?? ''

export const overLimit = '不可超过最大申请数量'

export const totalOf = (line: ApplicationLine) => line.undelivered.count + line.delivered.count

export const applicationChecks = (list: ApplicationLine[]): Check[] => [
  ...list.map(({ goodsName, undelivered, delivered }): Check => [
    [undelivered, delivered].some(entry => entry.count > entry.most),
    goodsName + overLimit,
  ]),
  [!list.some(totalOf), '请选择申请产品'],
]

export const claimFields = (list: ApplicationLine[]) => ({
  goodsArray: JSON.stringify(
    list.filter(totalOf).map(line => ({ orderGoodsId: line.orderGoodsId, goodsCount: totalOf(line) })),
  ),
  barcodeArray: JSON.stringify(
    list
      .filter(line => line.delivered.count)
      .map(({ orderGoodsId, delivered }) => ({ orderGoodsId, barcode: tickedCodes(delivered.codes).join(',') })),
  ),
})

const campaigns = { promotion: 2, tradeIn: 5 }

/** Delivered batteries of a trade-in, or of a promotion with prices of its own, are not taken back. */
export const isLocked = ({ actId, isShowPrice }: { actId?: Figure; isShowPrice?: Figure }) =>
  sameCode(actId, campaigns.tradeIn) || (sameCode(actId, campaigns.promotion) && sameCode(isShowPrice, 1))
