/*
 * Turns the monthly sales report into the figures that the page draws: progress towards targets,
 * volumes by day, visit figures and rings by customer class or order type. Each function takes the
 * report, or parts of it, and keeps nothing. Numbers pass through `count` before they are shown or
 * compared, so the parts of a figure are rounded alike.
 */
import { exact, fixed, rounded, sum, type Amount } from '@/common/values/numbers'
import { listIn } from '@/common/requests/reply'
import { customerClasses } from '../customers/records'
import { typeBadge } from '../orders/texts'
import type { MonthlySalesReport } from './calls'

const count = (value: Amount) => Number(rounded(value))

interface TargetType {
  title: string
  field: 'newCount' | 'actCount' | 'saleCount' | 'visitCount'
  suffix: string
  colour: string
}

/**
 * Ties a target type of the plan to the report field that holds what was done.
 */
const targetTypes: Record<string, TargetType | undefined> = {
  NEW: { title: '新开发客户数', field: 'newCount', suffix: '个', colour: '#63B7FF' },
  ACT: { title: '活跃客户数', field: 'actCount', suffix: '个', colour: '#1B8CFF' },
  SALE: { title: '分销数量', field: 'saleCount', suffix: '个', colour: '#FF7A00' },
  VISIT: { title: '拜访次数', field: 'visitCount', suffix: '次', colour: '#04BC82' },
}

/** Where the percentage stands above its bar, in percent from the left. */
const labelOffset = (percent: number) => (percent >= 85 ? 85 : percent <= 10 ? 3 : count(percent - 10))

/**
 * The month must look like `2024-05`: the text after the fifth character gives 5, and so the field
 * `m5`.
 */
export const targetsOf = (report: MonthlySalesReport, month: string) =>
  listIn(report.planList).flatMap(plan => {
    const type = targetTypes[plan.target_type]
    const target = count(plan[`m${Number(month.slice(5))}`])
    // Unknown types are left out, and so are targets of 0, which would be divided by below.
    if (!type || !target) return []
    const done = count(report[type.field])
    // 30 of 40 gives 75, with the label at 65. The percentage isn't capped: 50 of 40 gives 125,
    // while its label stays at 85.
    const percent = count(exact(done).times(100).div(target))
    return { ...type, percent, left: labelOffset(percent), progress: `${done}/${target}${type.suffix}` }
  })

export type Target = ReturnType<typeof targetsOf>[number]

/**
 * The day is cut from the date, so `2024-05-07` is labelled 7日. Without a date only 日 is left.
 */
export const daysOf = ({ saleDayList }: MonthlySalesReport) =>
  listIn(saleDayList).map(({ days, num, kvah }) => ({
    label: `${Number(days?.slice(8, 10)) || ''}日`,
    num: count(num),
    kvah: count(kvah),
  }))

/** None in a month without active and new customers. */
export function visitFiguresOf({ actCount, newCount, dealerCount, visitMap }: MonthlySalesReport) {
  if (sum(actCount, newCount).eq(0)) return []
  // `visitMap` may be null, which can't be destructured.
  const { num, dealerNum } = visitMap || {}
  // Visits per visited customer: 12 visits to 5 customers make 2.4. With no customer visited it is
  // 0, which avoids a division by zero.
  const frequency = count(dealerNum) ? fixed(exact(num).div(count(dealerNum))) : 0
  return [
    { figure: `${count(dealerCount)}/${count(actCount)}`, caption: '总客户/客户活跃数' },
    { figure: `${count(num)}/${count(dealerNum)}/${frequency}`, caption: '拜访次数/拜访客户/拜访频次' },
  ]
}

/** What the volumes are counted in. */
export type SalesUnit = 'num' | 'kvah'

export interface Ring {
  segments: { name: string; colour: string; value: number }[]
  total: string
  unit: string
}

const typeColours: Record<string, string | undefined> = {
  MOBILE: '#1B8CFF',
  VISIT_STAT: '#FF7A00',
  VISIT_DELI: '#04BC82',
  ZD_DELI: '#FE1515',
}

/** @param parts each a customer class or an order type with its value; an unknown one still counts */
function ringOf(parts: [code: string | number, value: Amount][], unit: string): Ring {
  // A code is looked up as a customer class first and as an order type after that. One known to
  // neither is named 其他 and drawn grey, so its value stays in the ring.
  const segments = parts.map(([code, value]) => ({
    name: customerClasses[code]?.text || typeBadge({ orderType: String(code) }) || '其他',
    colour: customerClasses[code]?.colour ?? typeColours[code] ?? '#B5B5B5',
    value: count(value),
  }))
  // Sums the rounded values, not the raw ones, so that the total agrees with the segments around
  // it.
  return { segments, total: rounded(sum(...segments.map(({ value }) => value))), unit }
}

export function ringsOf(report: MonthlySalesReport) {
  // One list feeds both volume rings, whose keys are the values of `SalesUnit`.
  const volumes = listIn(report.saleTypeList)
  return {
    customers: ringOf(
      listIn(report.dealerStatusList).map(row => [row.dealer_status, row.num]),
      '个',
    ),
    orders: ringOf(
      listIn(report.saleTypeNum).map(row => [row.order_type, row['count(order_type)']]),
      '单',
    ),
    num: ringOf(
      volumes.map(row => [row.order_type, row.num]),
      '只',
    ),
    kvah: ringOf(
      volumes.map(row => [row.order_type, row.kvah]),
      'KVAH',
    ),
  }
}
