/*
 * Checks the rules behind the recycler's order form as plain functions, without opening a page.
 * Form values are strings, and the checks answer with the message to show or with undefined.
 * Leaving a field runs checkFigure, which also corrects the line it is given, while saving runs a
 * list of checks through problemOf, which yields a single message. The split of the payment and
 * the data of a terminal are covered in the same table style.
 */
import { expect, test } from 'vitest'
import { problemOf } from '@/common/forms/checks'
import {
  checkFigure,
  lineChecks,
  newLine,
  totalOf,
  type Figure,
  type RecyclerBatteryLine,
} from '@/recycle/recyclerForm/lines'
import { factoryPart, ownPart } from '@/recycle/recyclerForm/paySplit'
import { entriesOf, terminalChecks, type TerminalEntries } from '@/recycle/recyclerForm/terminals'

type Fields = Partial<RecyclerBatteryLine>
/**
 * The basis is consistent, 10 × 5 = 50, so a case names just the fields that differ. The fields
 * must be spread last to win over these defaults.
 */
const lineWith = (fields: Fields) => ({
  ...newLine(),
  typeId: '1',
  price: '10',
  count: '5',
  actualPrice: '50',
  ...fields,
})

// The last column holds what the line must contain afterwards; an empty object there demands
// nothing. Both limits are inclusive: 700 / 0.007 is exactly 100000 and passes, while 500000.01 /
// 5 is 100000.002 and is refused.
test.each<[Figure, Fields, string | undefined, Fields]>([
  ['price', { price: '12.345' }, '单价最多两位小数', { price: '12.34', actualPrice: '50' }],
  ['price', { price: '0.001' }, '单价必须为正数', { price: '', actualPrice: '' }],
  ['price', { price: '1,5' }, '单价必须为正数', { price: '', actualPrice: '' }],
  ['price', { price: '.5' }, undefined, { price: '0.5' }],
  ['price', { price: '10000' }, undefined, {}],
  ['price', { price: '10000.01' }, '单价不能大于10000', { price: '10000.01' }],
  ['price', { price: '' }, undefined, { actualPrice: '50' }],
  ['count', { count: '1.23456' }, '数量最多三位小数', { count: '1.234' }],
  ['count', { count: '-1' }, '数量必须为正数', { count: '', actualPrice: '' }],
  ['actualPrice', { price: '' }, '请输入单价', { actualPrice: '' }],
  ['actualPrice', { count: '' }, '请输入数量', { actualPrice: '' }],
  ['actualPrice', { actualPrice: '9.999' }, '金额保留两位小数', { actualPrice: '9.99' }],
  ['actualPrice', { actualPrice: '0' }, '金额必须为正数', { actualPrice: '', price: '10' }],
  ['actualPrice', { count: '0.007', actualPrice: '700' }, undefined, {}],
  ['actualPrice', { actualPrice: '500000.01' }, '小计金额除以数量不能大于100000', { actualPrice: '500000.01' }],
])('leaving %s with %o', (figure, typed, message, after) => {
  const line = lineWith(typed)
  expect(checkFigure(line, figure)).toBe(message)
  expect(line).toMatchObject(after)
})

// Several fields are wrong at once in some rows, which fixes the order of the checks: type, price,
// count, amount.
test.each<[Fields, string | undefined]>([
  [{ typeId: '', price: '' }, '请选择电池类型'],
  [{ price: '', count: '' }, '请输入单价'],
  [{ price: '20000', count: '' }, '请输入数量'],
  [{ actualPrice: '' }, '请输入金额'],
  [{ price: '20000', actualPrice: '600000' }, '单价不能大于10000'],
  [{ actualPrice: '600000' }, '小计金额除以数量不能大于100000'],
  [{ actualPrice: '500000', calcType: '' }, undefined],
])('saving a line with %o', (fields, message) => expect(problemOf(lineChecks(lineWith(fields)))).toBe(message))

// Plain floating-point sums would give 0.30000000000000004 and 0.19999999999999998, and toBe would
// fail on both. The third line still has the default amount of 50, but without a price it adds
// nothing.
test('amounts are exact, and half a line counts as 0', () => {
  expect(totalOf([{ actualPrice: '0.1' }, { actualPrice: '0.2' }, { price: '' }].map(lineWith))).toBe(0.3)
  expect(ownPart(0.3, 0.1)).toBe(0.2)
})

// Without a usable entry the factory pays the smaller of order total and credit, but not less than
// 0. An entry of 600 exceeds just the total of 500; 900 exceeds the credit of 800 too, and then
// the credit is what the message names.
test.each([
  [300, '', 300, undefined],
  [800, '', 500, undefined],
  [800, '200.129', 200.12, undefined],
  [800, '0', 0, undefined],
  [800, '-1', 500, undefined],
  [800, '两百', 500, undefined],
  [800, '600', 500, '代付金额不能大于订单总金额'],
  [800, '900', 500, '代付金额不能大于可用额度'],
  [-50, '', 0, undefined],
  [-50, '0', 0, undefined],
])('of 500 yuan, with a credit of %d and "%s" typed, the factory pays %d', (credit, typed, otherPrice, problem) =>
  expect(factoryPart(500, credit, typed)).toEqual({ otherPrice, problem }),
)

const stored = {
  dgName: '老周电瓶店',
  dgContactName: '老周',
  dgMobile: '13800000111',
  provinceName: '湖北省',
  cityName: '武汉市',
  dgAddress: '珞狮南路',
  dgBankContactName: '老周',
  dgBankNo: '6'.repeat(16),
  dgBankName: '江城银行-洪山支行',
}

test('of a system outlet only the bank data is asked for', () => {
  const outlet = { ...entriesOf(stored), dgContactName: '', dgMobile: '027-83330000', areaAddress: '', dgAddress: '' }
  expect(problemOf(terminalChecks(outlet, true))).toBeUndefined()
  expect(problemOf(terminalChecks({ ...outlet, dgBankNo: '1' }, true))).toBe('账号只能是16~19位')
})

// The zero in front makes 17 digits, a length that would fit, so it is the leading zero that gets
// the number refused.
test.each<[Partial<TerminalEntries>, string | undefined]>([
  [{}, undefined],
  [{ dgBankNo: '6'.repeat(19) }, undefined],
  [{ dgBankNo: '6'.repeat(15) }, '账号只能是16~19位'],
  [{ dgBankNo: '6'.repeat(20) }, '账号只能是16~19位'],
  [{ dgBankNo: '0' + '6'.repeat(16) }, '账号只能是16~19位'],
  [{ dgMobile: '12800000111', dgBankNo: '1' }, '请输入正确的手机号'],
  [{ areaAddress: '' }, '请选择区域'],
  [{ dgBankName: '', dgMobile: '1' }, '请选择开户银行'],
  [{ areaAddress: '请选择', dgBankName: '请选择', dgBankSub: '' }, '请选择所在支行'],
])('saving a terminal with %o', (fields, message) =>
  expect(problemOf(terminalChecks({ ...entriesOf(stored), ...fields }, false))).toBe(message),
)
