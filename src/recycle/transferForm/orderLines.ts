import { computed, shallowRef } from 'vue'
import { usePage } from '@/app/page'
import { showDialog, showToast } from '@/app/ui'
import type { HandOver } from '@/common/navigation/handOver'
import type { PriceRuleRow } from '@/common/values/prices'
import { useRecord } from '@/common/records/record'
import { sideRead } from '@/common/records/sideRead'
import { readTypeNames } from '../intake/calls'
import { dealCards } from './cards'
import { lineProblems } from './checks'
import { dayPricesOf, type Entries } from './entries'
import {
  cutWeight,
  groupsOf,
  newAmong,
  totalsOf,
  wholeStock,
  withPlainWeight,
  withPrice,
  withWeight,
  type LineRules,
  type TransferStockLine,
} from './lines'

interface Options {
  rules(): LineRules
  /** Where the line pages leave their lines. */
  from: HandOver<TransferStockLine[]>[]
}

/** The stock lines of a transfer form: taking them over, changing, pricing and checking them. */
export function useOrderLines(entries: Entries, { rules, from }: Options) {
  const { entered } = entries
  const pricedFor = () => dayPricesOf(entries)
  const types = useRecord(readTypeNames)
  const typesSide = sideRead(types, '电池类型')
  const groups = computed(() => groupsOf(types.data.value ?? [], entered.lines, rules()))
  /** In the order of the screen. */
  const lines = computed(() => groups.value.flatMap(group => group.lines))

  usePage().onShow(() => {
    for (const key of from) {
      const picked = newAmong(key.get() ?? [], entered.lines)
      entered.lines.push(...picked.map(line => ({ ...line, pricedFor: pricedFor() })))
      key.set([])
    }
  })

  /** The line that stopped the last submission; a new record each time, so that the form can scroll to it again. */
  const failed = shallowRef<{ line: TransferStockLine }>()

  const weigh = (line: TransferStockLine, weight: string) => Object.assign(line, withWeight(line, weight, rules()))

  /** One pass of the checks; gives its last fault. The full form lowers a weight to its stock. */
  function check() {
    const problems = lineProblems(groups.value, rules())
    if (!rules().short) for (const { line, isAboveStock } of problems) if (isAboveStock) weigh(line, wholeStock(line))
    return problems.at(-1)
  }

  const deal = () => dealCards(lines.value).forEach(({ usewarr }, at) => (lines.value[at].usewarr = usewarr))

  return {
    types,
    typesNotice: typesSide.notice,
    groups,
    lines,
    failed,
    rules: computed(rules),
    totals: computed(() => totalsOf(lines.value, rules())),

    setWeight(line: TransferStockLine, typed: string) {
      failed.value = undefined
      weigh(line, typed)
      if (rules().short) return
      const problem = check()
      if (problem) showToast(problem.message)
      weigh(line, cutWeight(line.outBat))
    },
    setCount(line: TransferStockLine, typed: string) {
      failed.value = undefined
      line.goodsCount = typed
      deal()
    },
    async remove(line: TransferStockLine) {
      if (!(await showDialog('确定删除此条数据吗？'))) return
      entered.lines = entered.lines.filter(other => other !== line)
      deal()
    },
    price(prices: PriceRuleRow[], isFor = pricedFor()) {
      for (const line of entered.lines) Object.assign(line, withPrice(line, prices, rules()), { pricedFor: isFor })
    },
    /** The lines that still carry another receiver's or another day's price. */
    outdated: () => entered.lines.filter(line => line.pricedFor !== pricedFor()),
    /** For the submission: what is wrong with the lines, if anything is; it marks the line. */
    problem() {
      // Without the types no line can be grouped.
      const unread = entered.lines.length ? typesSide.problem() : undefined
      if (unread) return unread
      for (const line of lines.value) Object.assign(line, withPlainWeight(line))
      const problem = check()
      failed.value = problem && { line: problem.line }
      return problem?.message
    },
  }
}

export type OrderLines = ReturnType<typeof useOrderLines>
