import { expect, test } from 'vitest'
import { problemOf } from '@/common/forms/checks'
import { activityChecks, formOf, type ActivityForm } from '@/youdian/coupons/activities'

const form: ActivityForm = {
  start: '2026-12-01',
  end: '2026-12-31',
  pz_qt_price: '1.1',
  pz_qt_count: '3',
  pz_fqt_price: '0',
  pz_fqt_count: '0',
}

test.each<[string, Partial<ActivityForm>, string, string | undefined, string | undefined]>([
  ['a payout as high as what is available', {}, '3.3', undefined, undefined],
  ['one cent more', {}, '3.29', '发券金额不能大于可发券金额', '发券金额不能大于可发券金额'],
  ['no amount handed over', {}, '', '发券金额不能大于可发券金额', '发券金额不能大于可发券金额'],
  ['a lone point', { pz_qt_price: '.' }, '100', '请选择填写启停电池奖励券金额', '请输入单只电池奖励券金额'],
  ['a minus', { pz_fqt_count: '-50' }, '100', '请选择填写非启停电池限制数量', '请输入非启停电池限制数量'],
])('an activity is checked against the budget: %s', (_, entered, price, added, edited) => {
  const filled = { ...form, ...entered }
  expect(problemOf(activityChecks(filled, price, true))).toBe(added)
  expect(problemOf(activityChecks(filled, price, false))).toBe(edited)
})

test('a stored 0 has to be typed again', () => {
  expect(formOf({ pz_qt_price: 0, pz_qt_count: '0.00', pz_fqt_price: null, pz_fqt_count: 12.5 })).toMatchObject({
    pz_qt_price: '',
    pz_qt_count: '',
    pz_fqt_price: '',
    pz_fqt_count: '12.5',
  })
})
