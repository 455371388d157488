import type { Check } from '@/common/forms/checks'
import { exact, sum, type Amount } from '@/common/values/numbers'
import type { Maybe } from '@/common/requests/reply'
import { typedFigure } from '@/common/values/figures'

type Figure = Maybe<string | number>

/**
 * Between two days a provider rewards batteries with coupons: start-stop ones (qt) and others (fqt), each with an amount
 * for one piece and a limit of pieces. The backend counts what was ordered (xd) and what coupons were issued for (fq).
 */
export interface ProgrammeCouponActivity {
  id: string | number
  start_time?: string
  end_time?: string
  pz_qt_price?: Figure
  pz_qt_count?: Figure
  pz_fqt_price?: Figure
  pz_fqt_count?: Figure
  qt_xd_count?: Figure
  qt_fq_count?: Figure
  qt_fq_amount?: Figure
  fqt_xd_count?: Figure
  fqt_fq_count?: Figure
  fqt_fq_amount?: Figure
}

/** What was issued so far, and what is still available. */
interface ProgrammeCouponBudget {
  yfq?: Figure
  kfq?: Figure
}

export interface CouponSummary {
  map?: Maybe<ProgrammeCouponBudget>
  list?: Maybe<ProgrammeCouponActivity[]>
}

export interface IssuedProgrammeCoupon {
  user_record_name?: string
  user_record_no?: string | number
  barcode?: string
  add_time?: string
  price?: Figure
}

/** The two classes of batteries, and the parts of an activity that belong to each. */
export const batteryClasses = [
  {
    name: '启停电池',
    price: 'pz_qt_price',
    count: 'pz_qt_count',
    ordered: 'qt_xd_count',
    issued: 'qt_fq_count',
    amount: 'qt_fq_amount',
  },
  {
    name: '非启停电池',
    price: 'pz_fqt_price',
    count: 'pz_fqt_count',
    ordered: 'fqt_xd_count',
    issued: 'fqt_fq_count',
    amount: 'fqt_fq_amount',
  },
] as const

/** The day of a time. */
export const dayOf = (time: string | undefined) => (time ?? '').slice(0, 10)

export const hasOrders = ({ qt_xd_count, fqt_xd_count }: Partial<ProgrammeCouponActivity>) =>
  exact(qt_xd_count).gt(0) || exact(fqt_xd_count).gt(0)

type FigureField = (typeof batteryClasses)[number]['price' | 'count']

/** The days as "YYYY-MM-DD", the amounts and limits as they were typed. */
export type ActivityForm = Record<'start' | 'end' | FigureField, string>

/** A stored 0 has to be typed again. */
const typed = (value: Amount) => (exact(value).eq(0) ? '' : String(value))

export const formOf = (activity: Partial<ProgrammeCouponActivity> = {}): ActivityForm => ({
  start: dayOf(activity.start_time),
  end: dayOf(activity.end_time),
  pz_qt_price: typed(activity.pz_qt_price),
  pz_qt_count: typed(activity.pz_qt_count),
  pz_fqt_price: typed(activity.pz_fqt_price),
  pz_fqt_count: typed(activity.pz_fqt_count),
})

/** The most that an activity can pay out. */
const payout = (form: ActivityForm) =>
  sum(...batteryClasses.map(({ price, count }) => exact(form[price]).times(exact(form[count]))))

/** What is missing is worded otherwise for a new activity than for a stored one. */
export function activityChecks(form: ActivityForm, available: Amount, isNew: boolean): Check[] {
  const isMissing = (field: FigureField) => typedFigure(form[field]) === undefined
  return [
    [!form.start, '请选择活动开始日期'],
    [!form.end, '请选择活动结束日期'],
    [isMissing('pz_qt_price'), isNew ? '请选择填写启停电池奖励券金额' : '请输入单只电池奖励券金额'],
    [isMissing('pz_qt_count'), isNew ? '请选择填写启停电池限制数量' : '请输入启停电池限制数量'],
    [isMissing('pz_fqt_price'), isNew ? '请选择填写非启停电池奖励券金额' : '请输入非启停电池奖励券金额'],
    [isMissing('pz_fqt_count'), isNew ? '请选择填写非启停电池限制数量' : '请输入非启停电池限制数量'],
    [payout(form).gt(exact(available)), '发券金额不能大于可发券金额'],
  ]
}

/** Whether an activity is the one that was entered. */
export const isActivity = (activity: ProgrammeCouponActivity, form: ActivityForm) =>
  dayOf(activity.start_time) === form.start &&
  dayOf(activity.end_time) === form.end &&
  batteryClasses
    .flatMap(({ price, count }) => [price, count])
    .every(field => exact(activity[field]).eq(exact(form[field])))
