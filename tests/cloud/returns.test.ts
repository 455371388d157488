import { expect, test } from 'vitest'
import { canFinish, finishQuestion } from '@/cloud/returns/returns'

test.each([
  ['assigned to a person, whoever had it before', { dStatus: '50', dTransferStatus: '2', dSubDealerId: 'other' }, true],
  ['handed to this provider', { dStatus: '50', dTransferStatus: '1', dSubDealerId: '500101' }, true],
  ['handed to another provider', { dStatus: '50', dTransferStatus: '1', dSubDealerId: 'other' }, false],
  ['with nobody', { dStatus: '50', dTransferStatus: '0', dSubDealerId: '500101' }, false],
  ['already returned', { dStatus: '80', dTransferStatus: '2' }, false],
])('a return can be confirmed or not: %s', (_, job, offered) => {
  expect(canFinish(job, '500101')).toBe(offered)
})

test('an account that has not come yet holds no return', () => {
  expect(canFinish({ dStatus: '50', dTransferStatus: '1', dSubDealerId: '' }, '')).toBe(false)
})

test('whoever collected the money is told what to give back', () => {
  expect(finishQuestion({ payType: '1', refundAmount: '12860.5' })).toMatch(/建议退款金额：￥12860.50$/)
  expect(finishQuestion({ payType: '1' })).toMatch(/建议退款金额：--$/)
  expect(finishQuestion({ payType: 2, refundAmount: 120 })).toBe('确定退货成功？请注意订单结算时会扣除这笔订单费用。')
})
