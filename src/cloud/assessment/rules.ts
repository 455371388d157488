import { exact } from '@/common/values/numbers'
import { listIn, type Maybe } from '@/common/requests/reply'

interface AssessmentRule {
  /** The requirement that the rule belongs to. */
  configAskStr?: string | number
  /** The requirement in words. */
  ruleStr?: string
  /** When the amount falls due. */
  remark?: string
  /** For each order: a penalty below 0, a reward above. */
  configAmount?: number | string
}

/** The rules of each indicator, by its key. */
export type RuleBook = Record<string, Maybe<AssessmentRule[]>>

type Measure = 'each' | 'grouped' | 'cleared'

type AssessmentIndicator = [key: string, name: string, explanation: string, measure: Measure]

export const onlineIndicators: AssessmentIndicator[] = [
  ['KSAZ', '快速安装', '(从派单到完成安装)', 'grouped'],
  ['QRSHL', '及时确认收货率', '(安装完成到消费者确认收货在1小时内)', 'each'],
  ['TDL', '退单率', '(退单数/总推单数)', 'grouped'],
  ['DDDTWJL', '订单当天完结率', '(当天安装完成的订单/总推单数)', 'each'],
  ['SFZLXZB', '十分钟联系客户占比', '(仅统计8-18点派单订单)', 'each'],
  ['72WAZ', '72小时不安装订单', '(从派单后72小时未完成或者完成超过72小时订单)', 'cleared'],
  ['JDL', '拒单率', '(服务商拒单次数/总推单数)', 'cleared'],
]

export const keyAccountIndicators: AssessmentIndicator[] = [
  ['KASX', '时效', '从派单开始到门店的时间', 'each'],
  ['KATDL', '退单率', '退单订单/所有推送订单', 'each'],
  ['KAJSHJ', '及时呼叫占比', '派单后3分钟内联系客户的订单占比', 'each'],
  ['KAGFCZ', '规范操作', '及时上传图片至Velmora', 'each'],
]

export function measureText({ remark, configAmount }: AssessmentRule) {
  const amount = exact(configAmount)
  if (amount.eq(0)) return `${remark ?? ''} 不奖不罚`
  return `${remark ?? ''} ${amount.lt(0) ? '罚款' : '奖励'}${amount.abs()}元/单`
}

interface RuleLine {
  asked?: string
  measure: string
}

/** One line for each requirement, with all its measures. */
function grouped(rules: AssessmentRule[]): RuleLine[] {
  // An object gives whole numbers first, in rising order, and the other keys as they came.
  const groups: Record<string, RuleLine> = Object.create(null)
  for (const rule of rules) {
    const key = String(rule.configAskStr)
    if (groups[key]) groups[key].measure += `;${measureText(rule)}`
    else groups[key] = { asked: rule.ruleStr, measure: measureText(rule) }
  }
  return Object.values(groups)
}

/** The indicators that have rules, with a line for each. */
export const ruleBlocks = (indicators: AssessmentIndicator[], book: RuleBook) =>
  indicators.flatMap(([key, name, explanation, measure]) => {
    const rules = listIn(book[key])
    const lines =
      measure === 'grouped'
        ? grouped(rules)
        : rules.map(rule => ({
            asked: rule.ruleStr,
            measure: measure === 'cleared' ? '所有奖励清空' : measureText(rule),
          }))
    return lines.length ? { key, name, explanation, lines } : []
  })
