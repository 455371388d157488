import { expect, onTestFinished, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { monthOf } from '@/common/values/dates'
import { files } from '@/platform/files'
import { NetworkError } from '@/platform/http'
import { ok } from '../../practice/practice'
import { button, openApp, says, tap } from '../app'

const query = 'battery vlmVisit/queryFwsVisit'
const [month, before] = [monthOf(Date.now()), monthOf(Date.now(), -1)]

/** So many visits by somebody with a name of its own for each month. */
const figures = (visits: number, name: string) =>
  ok({ list1: [{ s1: visits, s2: 2 }], list2: [{ s1: name, s2: visits, s3: null }], list3: [] })

async function openStatistics() {
  const practice = await openApp('/customerVisit/pages/visitingStatistics', 'provider')
  practice.override(query, ({ fields }) => (fields.month === month ? figures(31, '赵磊') : figures(47, '陈建波')))
  await tap('下个月')
  await tap('上个月')
  await says('赵磊')
  return practice
}
const shows = (text: string) => expect.element(button(text)).toBeVisible()

test('figures never stand under another month', async () => {
  const practice = await openStatistics()
  practice.refuse(query, '统计中，请稍后')
  await tap('上个月')
  await says('统计中，请稍后')
  await shows(month)
  practice.lose(query)
  await tap('上个月')
  await says('网络异常')
  await shows(month)
  await says('赵磊')
  practice.override(query, () => figures(47, '陈建波'))
  await tap('上个月')
  await says('陈建波')
  await shows(before)
  await page.getByText('按终端统计').click()
  await says('暂无数据')
})

test('a failed download leaves no file, and every opened one has a name of its own', async () => {
  const names: string[] = []
  const sheet = new Blob(['拜访'], { type: 'application/vnd.ms-excel' })
  const load = vi.spyOn(files, 'load').mockResolvedValue(sheet)
  vi.spyOn(files, 'save').mockImplementation((_file, name) => void names.push(name))
  onTestFinished(() => void vi.restoreAllMocks())
  const practice = await openApp('/customerVisit/pages/visitingStatistics', 'provider')
  const name = `${month.replace('-', '')}拜访明细`

  const failures = [
    () => load.mockRejectedValueOnce(new NetworkError('HTTP 500')),
    () => load.mockResolvedValueOnce(new Blob(['{"status":500}'], { type: 'application/json' })),
  ]
  for (const fail of failures) {
    fail()
    await tap('导出统计明细')
    await says('下载超时')
    expect(names).toEqual([])
    await expect.element(page.getByText('下载超时')).not.toBeInTheDocument()
  }
  // An empty file can't be opened.
  load.mockResolvedValueOnce(new Blob([]))
  for (const count of [0, 1, 2, 3]) {
    await tap('导出统计明细')
    await expect.poll(() => names.length).toBe(count)
  }
  expect(names).toEqual([`${name}.xls`, `${name}1.xls`, `${name}2.xls`])
  expect(load.mock.calls[0][0]).toMatch(new RegExp(`vlmVisit/downloadVlmVisit\\?userId=\\d+&month=${month}$`))
  expect(practice.sent(query)).toHaveLength(1)
})
