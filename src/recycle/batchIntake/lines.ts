/*
 * Holds the rules for a batch line from typed text to request. The pricing mode decides through
 * countOf which count, if any, a line needs, and both the checks and the sent object follow that
 * choice. Fields stay text while they are edited. Totals skip text that is no amount yet, whereas
 * sentLine converts without checking, so linesProblem has to pass first.
 */
import { problemOf, type Check } from '@/common/forms/checks'
import { sum } from '@/common/values/numbers'
import type { PricingMode } from '@/common/values/prices'
import { hasDecimals, isCount, isPlainNumber } from '../amounts'
import { lastLineProblem } from '../orders/receipt'

/** A line as it is typed. */
export interface IntakeLine {
  /**
   * Tells lines apart on this side only; sentLine leaves it out.
   */
  id: number
  goodsType: string
  /**
   * Empty until chosen, which linesProblem refuses.
   */
  payType: PricingMode | ''
  /** Ampere-hours or plates. */
  payTypeCount: string
  goodsCount: string
  /** Tonnes. */
  goodsWeigth: string
  /** The price of the whole line. */
  goodsPayPrice: string
}

type BatchIntakeLine = Omit<IntakeLine, 'id' | 'payTypeCount'> & { payTypeCount: number }

export const emptyLine = (id: number): IntakeLine => ({
  id,
  goodsType: '',
  payType: '',
  payTypeCount: '',
  goodsCount: '',
  goodsWeigth: '',
  goodsPayPrice: '',
})

export const pricingModes: { value: PricingMode; text: string }[] = [
  { value: 'ZL', text: '按重量' },
  { value: 'AH', text: '按安时' },
  { value: 'JB', text: '按极板数' },
  { value: 'ZS', text: '按只数' },
]

/**
 * AH and JB share one field and differ in wording, while ZS counts the batteries themselves. ZL
 * has no entry because weight is asked for in every mode.
 */
const counts = {
  AH: { field: 'payTypeCount', word: '安时', missing: '安时数' },
  JB: { field: 'payTypeCount', word: '极板数', missing: '极板数' },
  ZS: { field: 'goodsCount', word: '只数', missing: '只数' },
} as const

/** What the line's pricing mode counts beside the weight, if anything. */
export const countOf = ({ payType }: IntakeLine) => (payType && payType !== 'ZL' ? counts[payType] : undefined)

/** A fraction of zeros only is none. */
const isAmount = (text: string) => isPlainNumber(text) && !/\.0+$/.test(text)

/**
 * Blank text is ruled out before the comparison, as Number('') is 0. So "12" and "0" pass, while
 * "", "1.5" and "012" do not.
 */
const isWhole = (text: string) => isCount(text) || (text.trim() !== '' && Number(text) === 0)

/**
 * Gives no checks for a line priced by weight or without a mode yet.
 */
function countChecks(line: IntakeLine): Check[] {
  const count = countOf(line)
  if (!count) return []
  return [
    [!line[count.field], `数据中未填写${count.missing}`],
    [!isWhole(line[count.field]), `${count.word}只能是整数`],
  ]
}

/**
 * The last check catches what is a number but too fine: "1.255" passes the first two and fails
 * here, "1.25" and "0" pass all three.
 */
const amountChecks = (text: string, word: string): Check[] => [
  [!text, `数据中未填写${word}`],
  [!isAmount(text), `数据中${word}不是数字类型`],
  [!hasDecimals(text, 2), `${word}只能是整数或2位小数`],
]

export const linesProblem = (lines: IntakeLine[]) =>
  lastLineProblem(lines, line =>
    problemOf([
      [!line.goodsType, '数据中未选择电池类型'],
      [!line.payType, '数据中未选择计价方式'],
      ...countChecks(line),
      ...amountChecks(line.goodsWeigth, '重量'),
      ...amountChecks(line.goodsPayPrice, '价格'),
    ]),
  )

/**
 * Works on half-typed lines: weights of "1.5", "2." and "" add up to 1.5.
 */
export const totalsOf = (lines: IntakeLine[]) => ({
  allWeight: sum(...lines.map(line => line.goodsWeigth).filter(isAmount)),
  allPrice: sum(...lines.map(line => line.goodsPayPrice).filter(isAmount)),
})

/** The backend reads the keys in this order. */
export const sentLine = (line: IntakeLine): BatchIntakeLine => ({
  goodsCount: line.goodsCount,
  payTypeCount: countOf(line)?.field === 'payTypeCount' ? Number(line.payTypeCount) : 0,
  goodsType: line.goodsType,
  payType: line.payType,
  goodsWeigth: line.goodsWeigth,
  goodsPayPrice: line.goodsPayPrice,
})
