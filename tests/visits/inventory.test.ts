import { expect, test } from 'vitest'
import { problemOf } from '@/common/forms/checks'
import {
  figuresOf,
  isLocked,
  mayStore,
  maySubmit,
  modelsOf,
  seriesFields,
  submitChecks,
  totalsOf,
  type Figures,
  type StockCount,
} from '@/customerVisit/inventory/records'

test.each<[StockCount, locked: boolean, buttons: string]>([
  [{}, false, '保存 提交'],
  // An empty record may come with all its fields empty.
  [{ id: '', isXg: '' }, false, '保存 提交'],
  [{ id: '0', isXg: 0 }, false, '保存 提交'],
  [{ id: 7, isXg: 1 }, false, '提交'],
  [{ id: '7', isXg: '1' }, false, '提交'],
  [{ id: 7, isXg: 0 }, true, ''],
  [{ id: 7, isXg: '0' }, true, ''],
  [{ id: 7, isXg: '' }, true, ''],
  [{ id: 7, isXg: null }, false, ''],
  [{ id: 7 }, false, ''],
  [{ id: 7, isXg: 2 }, false, ''],
])('what may still be changed of %j', (count, locked, buttons) => {
  expect(isLocked(count)).toBe(locked)
  const offered = [mayStore(count) && '保存', maySubmit(count) && '提交']
  expect(offered.filter(Boolean).join(' ')).toBe(buttons)
})

const series = { name: 'AGM', name1: 'a0', list: ['a1', 'a2', 'a3'].map(name1 => ({ name: name1, name1 })) }

test('what was typed goes before what is stored, 0 and nothing included, until the count is locked', () => {
  const stored = { id: 7, isXg: 1, maxNum: 500, nowNum: 200, bpNum: 0, qtNum: null }
  const typed = { maxNum: '0', nowNum: '' }
  expect(figuresOf(stored, typed)).toEqual({ maxNum: '0', nowNum: '', bpNum: '0', qtNum: undefined })
  expect(figuresOf({ ...stored, isXg: 0 }, typed)).toMatchObject({ maxNum: '500', nowNum: '200' })
  expect(figuresOf({}, {})).toEqual({ maxNum: '', nowNum: '', bpNum: '', qtNum: '' })
})

test('a series goes out with each model and its total', () => {
  const models = modelsOf({ a1: 2 }, series, { 1: '', 2: '05' })
  expect(models.map(({ value }) => value)).toEqual(['2', '', '05'])
  expect(seriesFields(series, models)).toEqual({ a1: '2', a2: '0', a3: '5', a0: '7' })
})

test.each<[Partial<Figures>, total: unknown, problem: string | undefined]>([
  [{ maxNum: '0' }, 30, '仓库最大可囤积只数必须大于0'],
  [{ nowNum: '' }, 30, '仓库现有总库存只数必须大于0'],
  [{ bpNum: undefined }, 30, '本品总库存只数必须大于0'],
  [{ qtNum: undefined }, 30, '其他品牌库存必须>=0'],
  [{ nowNum: '120' }, 30, '仓库最大可囤积只数>=仓库现有总库存只数'],
  [{}, 51, '仓库现有总库存只数>=当前库存之和'],
  [{}, null, 'AGM不能为空'],
  [{}, 0, undefined],
  [{ maxNum: '50', qtNum: '' }, 50, undefined],
])('%j with a series total of %j is submitted or stopped', (changed, total, problem) => {
  const figures = { maxNum: '100', nowNum: '50', bpNum: '40', qtNum: '10', ...changed }
  expect(problemOf(submitChecks(figures, totalsOf({ a0: total }, [series])))).toBe(problem)
})
