import { expect, test } from 'vitest'
import { consumerFields, consumerProblem, consumerRequest } from '@/recycle/intake/consumer'

const fields = consumerFields([
  { messageName: 'DWMC', messageStusta: '2' },
  { messageName: 'SJH', messageStusta: 1 },
  { messageName: 'SFZH', messageStusta: 1 },
  { messageName: 'SZDQ', messageStusta: '0' },
  { messageName: 'CPH', messageStusta: 3 },
])

test('the rule names the rows, and a hidden row is sent empty', () => {
  expect(fields.map(field => field.title)).toEqual(['单位名称(必填)', '手机号(选填)', '身份证号(选填)', '车牌号'])
  expect(consumerRequest(fields, { DWMC: '宏顺', SZDQ: '武汉', CPH: '鄂A12345' })).toEqual({
    goodsSaleRecordName: '宏顺',
    goodsSaleRecordMobile: '',
    goodsSaleRecordIdCard: '',
    goodsSaleRecordAddress: '',
    goodsSaleRecordCar: '鄂A12345',
  })
})

test.each([
  [{}, undefined],
  [{ SJH: '13800138000', SFZH: '4'.repeat(18), CPH: 'A'.repeat(10) }, undefined],
  [{ DWMC: '' }, '请填写单位名称'],
  [{ SJH: '12800138000' }, '手机号格式不正确'],
  [{ SFZH: '4'.repeat(19) }, '身份证号长度不能超过18'],
  [{ DWMC: '', SJH: '1', CPH: 'A'.repeat(11) }, '车牌号超长'],
])('the consumer %j: %s', (values, problem) => {
  expect(consumerProblem(fields, { DWMC: '宏顺', ...values })).toBe(problem)
})
