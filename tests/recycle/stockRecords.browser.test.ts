import { expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { daysAgo } from '@/common/values/dates'
import { startPractice } from '../../practice'
import { types } from '../../practice/oldBatteries/catalogue'
import { channelRow, sampleChannel } from '../../practice/oldBatteries/channels'
import { settleTransfer } from '../../practice/oldBatteries/transfers'
import { sampleTransfers } from '../../practice/oldBatteries/transferSamples'
import { ok } from '../../practice/practice'
import { button, choose, isOn, openApp, says, tap } from '../app'

const pages = '/recycle/pages/oldBatLibraryNew'
const totals = 'battery goodsAppController/queryGoodsTotalByRecord'
const months = 'battery goodsAppController/queryGoodsManagerBillInfoByRecordId'
const typeList = 'battery goodsAppController/queryGoodsTypeList'

const sheet = page.getByRole('dialog')
const sheetCloses = () => expect.element(sheet).not.toBeInTheDocument()

async function searchFor(text: string) {
  await page.getByRole('searchbox').fill(text)
  await userEvent.keyboard('{Enter}')
}

test('a factory finds a stored load in its stock, and narrows the records of one type', async () => {
  const practice = startPractice()
  const load = practice.world.transfers.get(sampleTransfers.toStore)!
  settleTransfer(practice.world, load, { grossWeight: 20, netWeight: 12.65, amount: 117000 })
  await openApp(`${pages}/oldBatLibraryNew`, 'plant', practice)
  await says('14.05吨')
  expect(practice.sent(totals)).toEqual([{ token: expect.stringMatching(/./), type: '1' }])
  await page.getByRole('button', { name: `${types.below80} 4.70吨` }).click()
  await isOn(`${pages}/typeRecord`)
  await expect.element(page.getByRole('heading', { name: types.below80 })).toBeVisible()
  await says('4.7吨')
  await says('+4.7吨')

  const asked = () => expect.poll(() => practice.sent(months).at(-1))
  const all = { goodsType: types.below80, hsName: '', arrivalDateStart: '', arrivalDateEnd: '', type: '' }
  await tap('出库')
  await says('暂无记录')
  await asked().toEqual({ ...all, type: '2' })
  await tap('出库')
  await asked().toEqual(all)

  await searchFor('骏途')
  await tap('选择日期')
  await sheet.getByText('1', { exact: true }).click()
  await sheet.getByText(String(new Date().getDate()), { exact: true }).click()
  await tap('确定')
  const range = { arrivalDateStart: daysAgo(0).slice(0, -2) + '01', arrivalDateEnd: daysAgo(0) }
  await asked().toEqual({ ...all, hsName: '骏途', ...range })
  await says('入库:4.7 出库:0')
  await tap('清除日期')
  await asked().toEqual({ ...all, hsName: '骏途' })
})

test('a stock that could not be read shows no total', async () => {
  const practice = startPractice()
  practice.refuse(totals, '系统维护中')
  await openApp(`${pages}/oldBatLibraryNew`, 'provider', practice)
  await says('系统维护中')
  await expect.element(page.getByText('合计')).not.toBeInTheDocument()
  await tap('查询出入库明细')
  await isOn(`${pages}/warehousingRecord`)
})

test('the filters load on "确定" only; a reset keeps the trade-in choice and the search', async () => {
  const practice = await openApp(`${pages}/warehousingRecord`, 'provider')
  await searchFor('宏顺')
  await tap('筛选')
  for (const choice of ['出库', '入库', types.below80, types.eBike, types.above80, types.eBike, '是']) await tap(choice)
  expect(practice.sent(months)).toHaveLength(2)
  await tap('确定')
  await says('入库:11.4,出库:0')
  await says('以旧换新')
  const kept = { hsName: '宏顺', purchaseType: '2' }
  expect(practice.sent(months).at(-1)).toEqual({ ...kept, type: '1', goodsType: `${types.above80},${types.below80}` })

  await sheetCloses()
  await tap('筛选')
  await tap('重置')
  await sheetCloses()
  expect(practice.sent(months).slice(3)).toEqual([{ ...kept, type: '', goodsType: '' }])
})

test('the records do without the types, and without parts of a reply', async () => {
  const practice = startPractice()
  practice.lose(typeList)
  practice.override(months, () =>
    ok([
      { totalByMonth: { date: '2026-03', totalWeightIn: 2, totalWeightOut: null }, goodsManagerBillList: null },
      { goodsManagerBillList: [{ invbType: 3, invbGoodsWeight: '0.5', invArrivalDate: '2026-02-11 08:30:00' }, {}] },
    ]),
  )
  await openApp(`${pages}/warehousingRecord`, 'provider', practice)
  for (const text of ['入库:2,出库:0', '02-11 08:30:00', '+0.5吨', '- -']) await says(text)
  await tap('筛选')
  practice.restore(typeList)
  await tap('重试')
  await expect.element(button(types.eBike)).toBeVisible()
})

test('a batch intake stands in the records', async () => {
  const handOver = { addOutOrderBatch: channelRow(sampleChannel), picknew: true }
  await openApp('/recycle/pages/batchRecovery/recycleBatch', 'centre', undefined, handOver)
  await tap('+录入废旧电池')
  await choose('电池类型', types.eBike)
  await sheetCloses()
  await page.getByRole('button', { name: '选择计价方式' }).click()
  await sheet.getByRole('button', { name: '重量' }).click()
  await page.getByLabelText('电池重量(吨)').fill('1.37')
  await page.getByLabelText('电池价格(元)').fill('9000')
  await tap('提交')
  await tap('确定')
  await tap('查看出入库明细')
  await expect.element(page.getByRole('article').filter({ hasText: sampleChannel.dgName })).toHaveTextContent('+1.37吨')
})
