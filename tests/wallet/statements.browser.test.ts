import { expect, onTestFinished, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { files } from '@/platform/files'
import { NetworkError } from '@/platform/http'
import { startPractice } from '../../practice'
import { done, PracticeFile, refused } from '../../practice/replies'
import { button, isOn, openApp, says, tap } from '../app'

const pages = '/cloud/pages/psH5'
const statement = 'order tradeOrderDownload/tradeOrderHhdDz.htm'
const offset = 'order settlementAccountCheckDownload/downloadStrikeBanlance.htm'

/** Downloads come from the practice backend; gives the names under which files were kept. */
function downloads() {
  const practice = startPractice()
  const names: string[] = []
  vi.spyOn(files, 'load').mockImplementation(async address => {
    const reply = await practice.answer(new Request(address))
    if (!reply.ok) throw new NetworkError(address)
    return reply.blob()
  })
  vi.spyOn(files, 'save').mockImplementation((_file, name) => void names.push(name))
  onTestFinished(() => void vi.restoreAllMocks())
  return { practice, names }
}

const row = (text: RegExp) => page.getByRole('article').filter({ hasText: text }).first()
const isGone = (text: string) => expect.element(page.getByText(text)).not.toBeInTheDocument()

test('a dealer takes a statement home, but no error page', async () => {
  const { practice, names } = downloads()
  await openApp(`${pages}/detailed-list`, 'topdealer', practice)
  practice.override(statement, () => new PracticeFile('<h1>502</h1>', 'text/html', {}, 502))
  await button('下载').first().click()
  await says('下载超时')
  expect(names).toEqual([])
  await isGone('下载超时')
  practice.restore()
  await button('下载').nth(1).click()
  await expect.poll(() => names).toEqual([expect.stringMatching(/月还货财务对账单\.xls$/)])
})

test('offset bills of one title are numbered, and a failed download takes no number', async () => {
  const { practice, names } = downloads()
  await openApp(`${pages}/offsetBill`, 'topdealer', practice)
  const bill = row(/冲账对账单/)
  const title = await vi.waitFor(() => bill.element().querySelector('strong')!.innerText)
  await bill.click()
  await expect.poll(() => names).toEqual([`${title}.xls`])
  practice.refuse(offset, '冲账账单不存在')
  await bill.click()
  await says('下载超时')
  practice.restore()
  await isGone('下载超时')
  await bill.click()
  await expect.poll(() => names).toEqual([`${title}.xls`, `${title}1.xls`])
  await row(/冲账考核单/).click()
  await expect.poll(() => names.length).toBe(3)
})

test.each([
  ['detailed-list', 'order order.base.service/queryHhDzdList', '还货财务对账单'],
  ['offsetBill', 'order dealer.wallet.service/queryStrikeBalanceList', '冲账对账单'],
])('%s tells a refusal from an empty list', async (path, endpoint, title) => {
  const { practice } = downloads()
  practice.override(endpoint, () => refused('账务系统维护中'))
  await openApp(`${pages}/${path}`, 'topdealer', practice)
  await says('账务系统维护中')
  await isGone('暂无数据')
  practice.override(endpoint, () => done())
  await tap('重试')
  await says('暂无数据')
  practice.restore()
  await openApp(`${pages}/${path}`, 'topdealer', practice)
  await expect.element(page.getByText(title).first()).toBeVisible()
})

test('a provider downloads its delivery bill and looks for help', async () => {
  const { practice, names } = downloads()
  await openApp(`${pages}/distributionSettlement`, 'provider', practice)
  await button('下载').first().click()
  await says(/^已下载 \d{4}年\d\d月结算账单\.xls$/)
  expect(names).toEqual([expect.stringMatching(/^\d{4}年\d\d月结算账单\.xls$/)])
  await tap('账单下载指导视频')
  await says('视频暂时无法播放')
  await tap('关闭')
  await isGone('视频暂时无法播放')
})

test('the sheet of a month bill is handed over and the bill comes back', async () => {
  const { practice, names } = downloads()
  const bill = [...practice.world.bills.values()].find(({ dtStatus }) => dtStatus === '2')!
  await openApp(`/cloud/pages/wallet/monthDetail?dedId=${bill.dedId}`, 'topdealer', practice)
  vi.mocked(files.load).mockRejectedValueOnce(new NetworkError(''))
  await tap('下载结算单')
  await says('结算单没有下载成功')
  await isOn(`${pages}/openExcel`)
  await tap('重试')
  await isOn('/cloud/pages/wallet/monthDetail')
  expect(names).toEqual([`${bill.dealerId}.xls`])
})
