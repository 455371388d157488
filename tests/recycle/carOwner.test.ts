import { expect, test } from 'vitest'
import { problemOf } from '@/common/forms/checks'
import {
  checksOf,
  needsInvoice,
  outIdIn,
  overLimitText,
  shownCredit,
  usableCredit,
  weightOf,
} from '@/recycle/carOwner/rules'

test.each([
  [{ ed1: 500, ed2: 400, ed3: 300 }, '300', '300'],
  [{ ed1: '1000', ed2: '900', ed3: '0' }, '900', '900'],
  [{ ed1: 500, ed2: '' }, '500', '500'],
  [{ ed1: 500, ed3: 200 }, '500', '0'],
  [{ ed1: 0, ed2: 300 }, '0', '0'],
  [{}, '0', ''],
])('the credit of %j is %s on the choosers and "%s" on the form', (line, chooser, form) => {
  expect([shownCredit(line), usableCredit(line)]).toEqual([chooser, form])
})

test.each([
  [60, 7, '116.66'],
  ['19', 19, '1000'],
  [0, 7, ''],
  [null, 7, ''],
])('at %j to a tonne, %i batteries weigh "%s" kg', (transform_count, count, weight) => {
  expect(weightOf({ type_name: '电池', transform_count }, count)).toBe(weight)
})

const entry = { type: { type_name: '电池' }, count: '7', weight: '116.66', amount: '100', remark: '' }

test.each([
  [{ type: null, count: '', amount: '' }, {}, '请选择旧电类型'],
  [{ count: '', amount: '' }, {}, '请输入旧电数量'],
  [{ weight: '' }, {}, '该类型暂不支持换算重量'],
  [{ amount: '' }, {}, '请输入旧电金额'],
  [{ amount: '0.29' }, {}, '旧金额不能小于0.3'],
  [{ amount: '0.3' }, {}, undefined],
  [{ amount: '800' }, {}, undefined],
  [{ amount: '800.01' }, {}, overLimitText],
  [{ amount: '700' }, { ed3: 699.99 }, overLimitText],
  [{ amount: '600.01' }, { dbxe: '600' }, overLimitText],
  [{ amount: '800' }, { dbxe: '' }, undefined],
  [{}, { ed1: '', ed2: '' }, overLimitText],
])('the entry %j on the line %j: %s', (typed, line, problem) => {
  expect(problemOf(checksOf({ ...entry, ...typed }, { ed1: 900, ed2: 800, dbxe: 5000, ...line }))).toBe(problem)
})

test.each([
  ['500', 5000, false],
  ['500.01', 5000, true],
  ['500.01', 500, false],
])('%s yuan under a limit of %i need an invoice: %s', (amount, dbxe, needed) => {
  expect(needsInvoice(amount, { dbxe })).toBe(needed)
})

test.each([
  ['id=910010', '910010'],
  ['outId%3D910010', '910010'],
  ['id=910010=x', '910010'],
  ['910010%', ''],
])('the scene %s names the order "%s"', (scene, outId) => expect(outIdIn(scene)).toBe(outId))
