import { expect, it, test } from 'vitest'
import { assessedAmount, assessmentTier, madeOn, reportCards } from '@/cloud/assessment/records'
import { keyAccountIndicators, measureText, onlineIndicators, ruleBlocks } from '@/cloud/assessment/rules'
import { dateText } from '@/common/values/dates'

const rule = (configAskStr: string, ruleStr: string, remark: string, configAmount: number | string) => ({
  configAskStr,
  ruleStr,
  remark,
  configAmount,
})

test.each([
  [0, '按时 不奖不罚'],
  ['0.00', '按时 不奖不罚'],
  [-5, '按时 罚款5元/单'],
  ['2.50', '按时 奖励2.5元/单'],
])('a rule of %s reads "%s"', (configAmount, text) => expect(measureText({ remark: '按时', configAmount })).toBe(text))

/** The lines of the only indicator that has rules. */
const linesOf = (key: string, ...rules: ReturnType<typeof rule>[]) => {
  const blocks = [
    ...ruleBlocks(onlineIndicators, { [key]: rules }),
    ...ruleBlocks(keyAccountIndicators, { [key]: rules }),
  ]
  expect(blocks).toHaveLength(1)
  return blocks[0].lines.map(({ asked, measure }) => `${asked}: ${measure}`)
}

it('joins the measures of one requirement, where the indicator is read that way', () => {
  const rules = [
    rule('b', '其他', '甲', 1),
    rule('10', '60分钟', '乙', -1),
    rule('2', '30分钟', '丙', 2),
    rule('2', '不显示', '丁', 0),
    rule('constructor', '也有', '戊', 0),
  ]
  const joined = [
    '30分钟: 丙 奖励2元/单;丁 不奖不罚',
    '60分钟: 乙 罚款1元/单',
    '其他: 甲 奖励1元/单',
    '也有: 戊 不奖不罚',
  ]
  expect(linesOf('KSAZ', ...rules)).toEqual(joined)
  expect(linesOf('TDL', ...rules)).toEqual(joined)
  expect(linesOf('QRSHL', ...rules)).toHaveLength(5)
  expect(linesOf('JDL', rules[0])).toEqual(['其他: 所有奖励清空'])
  expect(linesOf('KASX', rules[1])).toEqual(['60分钟: 乙 罚款1元/单'])
  expect(ruleBlocks(onlineIndicators, { KSAZ: [], QRSHL: '', TDL: null })).toEqual([])
})

it('tells rewards and penalties of a report', () => {
  const lines = (report: Parameters<typeof reportCards>[0]) =>
    reportCards(report).flatMap(card => card.lines.map(({ text, result = '' }) => text + result))
  expect(lines({}).slice(0, 2)).toEqual([
    '30分钟内完成安装，共0单，30-60分钟内完成安装，共0单，奖励--元；',
    '及时确认收货率为0%，奖励--元；',
  ])
  const [installs, , returns] = lines({
    bxsCount: 12,
    azjlAmount: -1,
    checkAzAmount: 8,
    tdRatio: '4.5',
    checkTdAmount: -20,
  })
  expect(installs).toBe('30分钟内完成安装，共12单，30-60分钟内完成安装，共0单，罚款8元；')
  expect(returns).toBe('退单率为4.5%，罚款-20元；')
})

it('names the amount, tier and day of a bill', () => {
  const texts = ['0', 1, '2', 3].map(state => assessedAmount(state, -20.5, '￥').text)
  expect(texts).toEqual(['--', '￥-20.5', '￥-20.5', '--'])
  expect([1, '4', 5, undefined].map(assessmentTier)).toEqual(['前三十名', '偏远地区', '', ''])
  const made = new Date(2026, 0, 5, 8).getTime()
  expect(madeOn({ id: 1, createTime: { time: made } })).toBe('2026-01-05')
  expect(madeOn({ id: 1, createTime: { time: 0 } })).toBe(dateText(Date.now()))
})
