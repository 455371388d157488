/*
 * Checks the small pure functions behind the order lists: what a state is called, who may act on
 * it, and how bank texts are split and joined.
 */
import { expect, test } from 'vitest'
import { joinBank, splitBank } from '@/recycle/recyclerOrders/bankText'
import { hasPart, mayCancel, mayReview, stateText } from '@/recycle/recyclerOrders/states'

// States arrive as numbers or as strings. An unknown one such as 12 gives an empty text and allows
// nothing.
test.each([
  [1, '待审核', true, true],
  ['2', '待支付', true, false],
  [3, '已完成', false, false],
  [-1, '已取消', false, false],
  ['-2', '审核不通过', false, false],
  ['', '', false, false],
  [12, '', false, false],
])('an order in state %j reads "%s"; cancel %s, review %s', (brStatus, text, cancel, review) => {
  const order = { brStatus }
  expect([stateText(order), mayCancel(order, 'recycler'), mayReview(order, 'dealer')]).toEqual([text, cancel, review])
  // With the roles swapped, neither action is allowed in any of these states.
  expect([mayCancel(order, 'dealer'), mayReview(order, 'recycler')]).toEqual([false, false])
})

test('no part to pay is told in many ways', () => {
  expect(['', null, undefined, 0, '0', '0.00', '0.01', 12.5].filter(hasPart)).toEqual(['0.01', 12.5])
})

test.each([
  ['江城银行-洪山支行', '江城银行', '洪山支行'],
  ['江城银行-硚口支行-古田分理处', '江城银行', '硚口支行-古田分理处'],
  ['江城银行', '江城银行', ''],
  [null, '', ''],
])('the bank text %j', (text, bank, branch) => {
  // Only the first hyphen separates bank from branch; later ones belong to the branch.
  expect(splitBank(text)).toEqual({ bank, branch })
  if (branch) expect(joinBank(bank, branch)).toBe(text)
})
