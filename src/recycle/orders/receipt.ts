import { problemOf, type Check } from '@/common/forms/checks'
import { exact, sum } from '@/common/values/numbers'
import { isCount, isDecimal, isEmpty } from '../amounts'
import { needsCount, tonnes, type WorkingLine } from './lines'
import type { OutOrderPriceLine, OutOrderReceipt } from './records'

/** Which line is wrong, counted from 0, and the words for it. */
export interface LineProblem {
  at: number
  message: string
}

/** All lines are checked; the last failing one speaks. `check` gives what follows "第N条", or nothing. */
export function lastLineProblem<Line>(lines: Line[], check: (line: Line) => string | undefined) {
  const problems = lines.flatMap((line, at): LineProblem[] => {
    const text = check(line)
    return text ? [{ at, message: `第${at + 1}条${text}` }] : []
  })
  return problems.at(-1)
}

/** What receipts and order forms ask of a line's plates, ampere-hours and batteries. */
export function countChecks(line: WorkingLine, countsAll: boolean): Check[] {
  const { og_pay_type: mode, og_goods_jbs: plates, og_goods_ah: ah } = line
  return [
    [mode === 'JB' && isEmpty(plates), '数据中未填写极板数'],
    [mode === 'JB' && !isCount(plates), '极板数只能是整数'],
    [mode === 'AH' && isEmpty(ah), '数据中未填写安时'],
    [mode === 'AH' && !isCount(ah), '安时只能是整数'],
    [needsCount(mode, countsAll) && isEmpty(line.og_goods_num), '数据中未填写只数'],
  ]
}

function checkLine(line: WorkingLine, countsAll: boolean) {
  const { og_goods_num: count, goodsWeigth: weight } = line
  const counted = needsCount(line.og_pay_type, countsAll)
  return problemOf([
    [!line.og_goods_type, '数据中未选择电池类型'],
    ...countChecks(line, countsAll),
    [counted && isDecimal(count) && exact(count).eq(0), '只数不可为0'],
    [counted && !/^\d+$/.test(String(count)), '只数只能是整数'],
    [!weight || (isDecimal(weight) && exact(weight).eq(0)), '数据中未填写重量'],
    [!/^\d+(\.\d{1,2})?$/.test(weight), '重量只能是整数或2位小数'],
    [line.goodsCanuse !== undefined && exact(weight).gt(line.goodsCanuse), '重量大于可用库存'],
    [isEmpty(line.og_goods_price), '数据中暂无小计旧电金额'],
  ])
}

/** @param countsAll every line needs a battery count, not only those priced by pieces */
export const receiptProblem = (lines: WorkingLine[], countsAll: boolean) =>
  lastLineProblem(lines, line => checkLine(line, countsAll))

/** The backend reads the keys in this order. */
function priceLine(line: WorkingLine, countsAll: boolean): OutOrderPriceLine {
  const counts = { JB: line.og_goods_jbs, AH: line.og_goods_ah, ZS: line.og_goods_num }
  return {
    goodsCount: (needsCount(line.og_pay_type, countsAll) && line.og_goods_num) || 0,
    payTypeCount: counts[line.og_pay_type as keyof typeof counts] ?? 0,
    goodsType: line.og_goods_type ?? '',
    payType: line.og_pay_type,
    goodsWeigth: tonnes(line.goodsWeigth).toNumber(),
    payCityPrice: line.og_price,
    goodsPayPrice: line.og_goods_price ?? '',
  }
}

/** The receipt of lines that have passed their checks; the payment adds its own fields. */
export const receiptOf = (outId: string, lines: WorkingLine[], countsAll: boolean): OutOrderReceipt => ({
  outId,
  goodsPayPrice: sum(...lines.map(line => line.og_goods_price)).toNumber(),
  priceInfo: JSON.stringify(lines.map(line => priceLine(line, countsAll))),
})
