import { sum } from '@/common/values/numbers'
import { goodsOf, type ReportGoodsLine, type ReportSupplierEntry } from './records'

/**
 * The three kinds of tonnes, in the order in which they are shown. `stem` stands behind "fb" (released), "yb"
 * (reported), "sy" (left) and "bb" (sent); the two lists of orders spell it in ways of their own. The "1" is always
 * the electric bike.
 */
export const tonneKinds = [
  { label: '汽车', stem: 'QcWeight', inList: 'bbWeightQc', inDayList: 'qcWeight' },
  { label: '电动车', stem: 'FqcWeight1', inList: 'bbWeightFqc1', inDayList: 'fqcWeight1' },
  { label: '非电动车', stem: 'FqcWeight', inList: 'bbWeightFqc', inDayList: 'fqcWeight' },
] as const

export type TonneKind = (typeof tonneKinds)[number]

/** `row[tonneField('sy', kind)]` is what is left of that kind. */
export const tonneField = <Prefix extends 'fb' | 'yb' | 'sy' | 'bb'>(prefix: Prefix, { stem }: TonneKind) =>
  `${prefix}${stem}` as const

/** The exact sum as a plain decimal: 1.1 and 2.2 are "3.3". */
const tonnesOfLines = (lines: ReportGoodsLine[]) => sum(...lines.map(line => line.bbgWeight)).toFixed()

/** An order's `bbWeight`. */
export const tonnesOfEntries = (entries: ReportSupplierEntry[]) => tonnesOfLines(entries.flatMap(goodsOf))
