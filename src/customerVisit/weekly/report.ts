import type { Check } from '@/common/forms/checks'
import type { Maybe } from '@/common/requests/reply'

/** Some days of the next week and the cities of that trip, both as texts. */
interface ScheduleEntry {
  scheduleDate: string
  scheduleCity: string
}

/** What a weekly report says; amounts are in units of 10,000 yuan. */
export interface WeeklyReport {
  thisWeekTotalAmount: string
  thisWeekKeyWork: string
  thisWeekHandleItem: string
  nextWeekGoalAmount: string
  /** JSON text of the schedule's entries. */
  nextWeekScheduling: string
  nextWeekKeyWork: string
}

type Stored = { [Name in keyof WeeklyReport]?: Maybe<WeeklyReport[Name] | number> }

export interface StoredReport extends Stored {
  weeklyNo: string
  weeklyPeriod?: Maybe<string>
  userName?: Maybe<string>
}

export const reportLabels = {
  thisWeekTotalAmount: '本周合计收单金额(万)',
  thisWeekKeyWork: '本周重点销售工作',
  thisWeekHandleItem: '待协助处理事项',
  nextWeekGoalAmount: '下周目标收单金额(万)',
  nextWeekScheduling: '下周行程安排',
  nextWeekKeyWork: '下周重点工作及目标',
} as const satisfies Record<keyof WeeklyReport, string>

export const emptyReport = () => ({
  thisWeekTotalAmount: '',
  thisWeekKeyWork: '',
  thisWeekHandleItem: '',
  nextWeekGoalAmount: '',
  schedule: [] as (ScheduleEntry & { key: number })[],
  nextWeekKeyWork: '',
})

export type ReportForm = ReturnType<typeof emptyReport>

export const reportChecks = (form: ReportForm): Check[] => [
  [!form.thisWeekTotalAmount, '本周合计收单金额(万)不能为空'],
  [!form.thisWeekKeyWork, '本周重点销售工作不能为空'],
  [!form.thisWeekHandleItem, '本周待协助处理事项不能为空'],
  [!form.nextWeekGoalAmount, '下周目标收单金额(万)不能为空'],
  [!form.schedule.length, '下周行程安排不能为空'],
  [!form.nextWeekKeyWork, '下周重点工作及目标不能为空'],
]

export const reportOf = ({ schedule, ...form }: ReportForm): WeeklyReport => ({
  ...form,
  nextWeekScheduling: JSON.stringify(schedule.map(({ key: _, ...entry }) => entry)),
})

export function scheduleOf({ nextWeekScheduling }: StoredReport): ScheduleEntry[] {
  try {
    const entries: unknown = JSON.parse(String(nextWeekScheduling))
    return Array.isArray(entries) ? entries.filter(Boolean) : []
  } catch {
    return []
  }
}
