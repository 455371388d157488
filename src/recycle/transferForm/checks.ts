import { problemOf } from '@/common/forms/checks'
import { exact } from '@/common/values/numbers'
import { hasDecimals, isCount } from '../amounts'
import { noPrice, weightDecimals, type BatteryTypeGroup, type LineRules, type TransferStockLine } from './lines'

const aboveStock = '条电池重量不可超过库存量'

function endingOf({ priceBat, outBat, goodsCanuseWeight, goodsCount }: TransferStockLine, rules: LineRules) {
  const decimals = rules.short ? 3 : weightDecimals
  const counts = Boolean(rules.needsCount) && goodsCount !== undefined
  return problemOf([
    [!priceBat, '条电池价格不可为空'],
    [!hasDecimals(priceBat, 2) && (Boolean(rules.short) || priceBat !== noPrice), '条价格只能是整数或2位小数'],
    [!outBat.trim() || (!rules.short && Number(outBat) === 0), '条电池重量不可为空'],
    [!hasDecimals(outBat, decimals), `条重量只能是整数或${decimals}位小数`],
    [exact(outBat).gt(exact(goodsCanuseWeight)), aboveStock],
    [counts && !goodsCount?.trim(), '条只数不可为空'],
    [counts && exact(goodsCount).eq(0), '条只数不可为0'],
    [counts && !isCount(goodsCount), '条只数只能是整数'],
  ])
}

interface LineProblem {
  line: TransferStockLine
  message: string
  isAboveStock: boolean
}

/** The first fault of every faulty line, in the order of the form. The last one is what the user is told. */
export const lineProblems = (groups: BatteryTypeGroup[], rules: LineRules): LineProblem[] =>
  groups.flatMap(({ typeName, lines }) =>
    lines.flatMap((line, at) => {
      const ending = endingOf(line, rules)
      return ending ? { line, message: `${typeName}第${at + 1}${ending}`, isAboveStock: ending === aboveStock } : []
    }),
  )
