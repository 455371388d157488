import type { Check } from '@/common/forms/checks'
import { isSet, sameCode } from '@/common/values/codes'
import { exact, sum } from '@/common/values/numbers'
import { listIn, type Maybe } from '@/common/requests/reply'

type Value = Maybe<string | number>

/** A dealer's stock count. Beside these fields it has one for each series and model, by the name that they bear. */
export interface StockCount {
  /** A count that is not stored yet has none. */
  id?: Value
  /** 0 draft, 1 submitted. */
  status?: Value
  /** Whether a stored count may still be changed: 1 yes, 0 no. */
  isXg?: Value
  maxNum?: Value
  nowNum?: Value
  bpNum?: Value
  qtNum?: Value
  [field: string]: unknown
}

export interface BatterySeries {
  name: string
  /** The field of its total: a letter and "0". Its models have the letter and their position, counted from 1. */
  name1: string
  list?: Maybe<{ name: string; name1: string }[]>
}

export const stateText = (status: unknown) =>
  sameCode(status, 0) ? '待提交' : sameCode(status, 1) ? '已完成' : undefined

export const isStored = ({ id }: StockCount) => isSet(id)

/** A stored count whose mark is empty is locked too; without a mark it is not. */
export const isLocked = (count: StockCount) => isStored(count) && count.isXg != null && !isSet(count.isXg)

export const mayStore = (count: StockCount) => !isStored(count)
export const maySubmit = (count: StockCount) => !isStored(count) || sameCode(count.isXg, 1)

// The warehouse

export const figures = [
  { name: 'maxNum', label: '仓库最大可囤积只数' },
  { name: 'nowNum', label: '仓库现有总库存只数' },
  { name: 'bpNum', label: '本品总库存只数' },
  { name: 'qtNum', label: '其他品牌库存' },
] as const

export type Figures = Record<(typeof figures)[number]['name'], string | undefined>

/** What the form shows: what was typed, 0 and nothing included, goes before what is stored. */
export function figuresOf(count: StockCount, typed: Partial<Figures>): Figures {
  const stored = (value: Value) => (isStored(count) ? (value ?? undefined)?.toString() : '')
  const figure = (name: keyof Figures) => (isLocked(count) ? undefined : typed[name]) ?? stored(count[name])
  return { maxNum: figure('maxNum'), nowNum: figure('nowNum'), bpNum: figure('bpNum'), qtNum: figure('qtNum') }
}

// The series

/** The series with their totals; one that was not counted yet has none. */
export const totalsOf = (count: StockCount, series: BatterySeries[]) =>
  series.map(each => ({ ...each, value: String(count[each.name1] ?? '') }))

/** A series' models with their counts, in their order. */
export const modelsOf = (count: StockCount, { list }: BatterySeries, typed: Record<number, string> = {}) =>
  listIn(list).map(({ name, name1 }, at) => ({ name, value: typed[at] ?? String(count[name1] ?? 0) }))

export const totalOf = (rows: { value: string }[]) => sum(...rows.map(({ value }) => value)).toFixed()

/** The counts of a series as `now` has them. */
export const countsIn = (now: StockCount, { name1, list }: BatterySeries): StockCount =>
  Object.fromEntries(
    [name1, ...listIn(list).map(model => model.name1)].flatMap(name => (name in now ? [[name, now[name]]] : [])),
  )

type Models = ReturnType<typeof modelsOf>

/** What typed counts would replace of those that were stored since the user saw them: "AGM60-L2：12 → 15". */
export const replacedCounts = (seen: Models, stored: Models, typed: Models) =>
  typed.flatMap(({ name, value }, at) => {
    const now = exact(stored[at].value)
    return now.eq(exact(seen[at].value)) || now.eq(exact(value))
      ? []
      : `${name}：${now.toFixed()} → ${exact(value).toFixed()}`
  })

/** The counts of a series under the names of the record. */
export function seriesFields({ name1 }: BatterySeries, models: { value: string }[]) {
  const letter = name1.charAt(0)
  const counts = models.map(({ value }, at) => [letter + (at + 1), exact(value).toFixed()])
  return Object.fromEntries([...counts, [`${letter}0`, totalOf(models)]]) as Record<string, string>
}

/** What must hold before a count is submitted. */
export function submitChecks({ maxNum, nowNum, bpNum, qtNum }: Figures, series: ReturnType<typeof totalsOf>): Check[] {
  const isNone = (figure?: string) => !exact(figure).gt(0)
  return [
    [isNone(maxNum), '仓库最大可囤积只数必须大于0'],
    [isNone(nowNum), '仓库现有总库存只数必须大于0'],
    [isNone(bpNum), '本品总库存只数必须大于0'],
    [qtNum === undefined, '其他品牌库存必须>=0'],
    [exact(maxNum).lt(exact(nowNum)), '仓库最大可囤积只数>=仓库现有总库存只数'],
    [exact(nowNum).lt(totalOf(series)), '仓库现有总库存只数>=当前库存之和'],
    ...series.map(({ name, value }): Check => [!value, `${name}不能为空`]),
  ]
}
