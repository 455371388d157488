import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { daysAgo } from '@/common/values/dates'
import type { Practice } from '../../practice/practice'
import { pricesInForce } from '../../practice/reports/prices'
import { platforms } from '../../practice/reports/samples'
import { releaseOf } from '../../practice/reports/tonnes'
import { choose, openApp, says, tap } from '../app'

const pages = '/recycle/pages/ReportOrder/'
const prices = ['BaseRecordInfoService/updateRecordPriceStatus', 'BaseRecordInfoService/queryRecordPriceList']
const tonnes = ['reportOrderService/saveReportWeight', 'reportOrderService/queryReportWeightListByReportId']

const type = (label: string, text: string) => () =>
  page.getByRole('textbox', { name: new RegExp(`^(必填 ?)?${label}`) }).fill(text)
const allow = (answer: string) => () => choose('是否允许报备', answer)
const today = ({ world }: Practice) => releaseOf(world, platforms.main, daysAgo(0))!
const price = ({ world }: Practice) => pricesInForce(world, '200600')[0].gpPrice

const submit = async (asks: boolean) => {
  await tap('提交')
  if (asks) await tap('确定')
}

test.each([
  ['a price', 'publishPrice', prices, price, type('汽车电池80AH以上', '92500'), type('汽车电池80AH以上', '9250')],
  ['tonnes', 'DetailList', tonnes, today, type('电动车电池', '1200'), type('电动车电池', '120')],
  ['leave to report', 'DetailList', tonnes, today, allow('否'), allow('是')],
])(
  '%s put back to what the screen shows, after a try without an answer',
  async (_what, at, calls, stored, err, correct) => {
    const [change, read] = calls.map(call => `battery ${call}`)
    const practice = await openApp(pages + at, 'factory')
    if (at === 'DetailList') await tap('修改')
    const before = JSON.stringify(stored(practice))
    const asks = at === 'publishPrice'
    await err()
    practice.loseAnswer(change, read)
    await submit(asks)
    await says('网络异常，提交结果未知')
    expect(JSON.stringify(stored(practice))).not.toBe(before)
    practice.restore()

    await correct()
    await submit(false)
    await says('记录已有变化，请核对')
    await submit(asks)
    await says('提交成功')
    expect(JSON.stringify(stored(practice))).toBe(before)
  },
)
