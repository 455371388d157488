import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { uncounted } from '../../practice/visits/inventory'
import { button, choose, isOn, openApp, reloadApp, says, tap } from '../app'

const save = 'battery inventoryService/save'
const read = 'battery inventoryService/queryInventoryData'
const form = 'customerVisit/pages/inventory/addInventory'
const models = 'customerVisit/pages/inventory/addsery'

const field = (label: string) => page.getByLabelText(label)
const row = (series: string) => page.getByRole('button', { name: series })

async function count(series: string, numbers: Record<string, string>) {
  await row(series).click()
  await isOn(models)
  for (const [model, number] of Object.entries(numbers)) await field(model).fill(number)
  await tap('确认')
}

async function fillFigures() {
  await field('仓库最大可囤积只数').fill('100')
  await field('仓库现有总库存只数').fill('50')
  await field('本品总库存只数').fill('0')
}

test('a dealer counts at the shelf, and nothing typed is lost on the way to the submission', async () => {
  const practice = await openApp('/customerVisit/pages/inventory/inventoryList', 'provider')
  await tap('新增库存采集')
  await tap('提交')
  await says('仓库最大可囤积只数必须大于0')
  await fillFigures()

  await row('AGM启停系列').click()
  await field('AGM60-L2').fill('15')
  await field('AGM70-L3').fill('5')
  await says('合计 20')
  practice.refuse(save, '库存盘点期间暂停采集')
  await tap('确认')
  await says('库存盘点期间暂停采集')
  practice.restore(save)

  // The phone drops the app: the series and the count behind it come back as they were typed.
  await reloadApp()
  await expect.element(field('AGM60-L2')).toHaveValue('15')
  await tap('确认')
  await isOn(form)
  await expect.element(row('AGM启停系列')).toHaveTextContent('20')
  await expect.element(field('仓库现有总库存只数')).toHaveValue('50')
  await expect.element(field('本品总库存只数')).toHaveValue('0')
  expect(practice.sent(save).at(-1)).toEqual({
    ...{ a1: '15', a2: '5', a3: '0', a0: '20', addPt: '2' },
    ...{ dealerNcNo: 'NC420103', addUser: '100101', status: '0' },
  })

  await tap('提交')
  await says('本品总库存只数必须大于0')
  await field('本品总库存只数').fill('40')
  await tap('提交')
  await says('其他品牌库存必须>=0')
  await field('其他品牌库存').fill('0')
  await tap('提交')
  await says('EFB启停系列不能为空')
  await count('EFB启停系列', { 'EFB60-L2': '31' })
  // The new total counts at once, whether or not the count has been read anew.
  await tap('提交')
  await says('仓库现有总库存只数>=当前库存之和')
  await count('EFB启停系列', { 'EFB60-L2': '30' })

  // The submission arrives, its answer doesn't.
  practice.loseAnswer(save)
  await tap('提交')
  await says('是否确定提交“陈建波”的库存数据？')
  await tap('确定')
  await says('提交成功')
  await isOn('customerVisit/pages/inventory/inventoryList')
  const { id } = practice.world.stockCounts[0]
  expect(practice.sent(save).at(-1)).toEqual({
    ...{ addPt: '2', id, status: '1' },
    ...{ maxNum: '100', nowNum: '50', bpNum: '40', qtNum: '0' },
  })
  expect(practice.world.stockCounts).toHaveLength(4)

  await page.getByText('已完成').first().click()
  await expect.element(field('仓库最大可囤积只数')).toBeDisabled()
  await expect.element(button('提交')).not.toBeInTheDocument()
  await row('AGM启停系列').click()
  await expect.element(field('AGM60-L2')).toBeDisabled()
  await expect.element(button('确认')).not.toBeInTheDocument()
})

test('the first save of a count reaches its visit once, however often the answers are lost', async () => {
  const practice = await openApp('/customerVisit/pages/list', 'manager')
  await page.getByText('武汉江城联合蓄电池销售服务集团有限公司').click()
  // A customer of this class is visited without a dealer's number, and still has its own.
  await choose('用户分类', '二批商')
  const stock = row('Karsto本品库存采集')
  await stock.click()
  await isOn(form)
  await fillFigures()
  const counts = () => practice.world.stockCounts.filter(({ dealerNcNo }) => dealerNcNo === uncounted.dealerNcNo)

  // It is stored, but neither the save nor a look at the record gets an answer.
  practice.override(save, async (_request, next) => {
    await next()
    practice.lose(read)
    throw new Error('lost')
  })
  await tap('保存')
  await says('网络异常，提交结果未知')
  practice.restore()
  // Another number makes it another change, which must not create a second count.
  await field('仓库现有总库存只数').fill('60')
  await tap('保存')
  await says('保存成功,保存后还可修改')
  await isOn('customerVisit/pages/FWS/addVisited')
  expect(counts()).toMatchObject([{ nowNum: '60', addUser: uncounted.userId }])

  await stock.click()
  await count('AGM启停系列', { 'AGM60-L2': '12' })
  await isOn(form)
  await reloadApp()
  await field('本品总库存只数').fill('12')
  await field('其他品牌库存').fill('')
  await count('EFB启停系列', { 'EFB60-L2': '3' })
  await tap('提交')
  await tap('确定')
  await isOn('customerVisit/pages/FWS/addVisited')
  await expect.element(stock).toHaveTextContent('15')
  await tap('保存')
  await says('保存成功')
  expect(practice.sent('sfa vlmVisit/addKHVisitInfo').at(-1)).toMatchObject({
    inventoryNo: counts()[0].id,
    krGoodsInventory: '15',
  })
  expect(counts()).toMatchObject([{ status: '1', qtNum: '0' }])
})

test('a count that was only just begun reaches its visit, and one submitted elsewhere stays as it is', async () => {
  const practice = await openApp('/customerVisit/pages/list', 'manager')
  await page.getByText('武汉江城联合蓄电池销售服务集团有限公司').click()
  const stock = row('Karsto本品库存采集')
  await stock.click()
  await isOn(form)
  await fillFigures()
  await field('本品总库存只数').fill('20')
  await field('其他品牌库存').fill('0')
  // The first series creates the count, but the form does not get to know it.
  practice.override(save, async (_request, next) => {
    const reply = await next()
    practice.lose(read)
    return reply
  })
  await count('AGM启停系列', { 'AGM60-L2': '12' })
  await isOn(form)
  await expect.element(row('AGM启停系列')).toHaveTextContent('12')
  practice.restore(read)
  await count('EFB启停系列', { 'EFB60-L2': '3' })
  await isOn(form)
  await expect.element(row('EFB启停系列')).toHaveTextContent('3')
  practice.restore()
  await tap('提交')
  await tap('确定')
  await isOn('customerVisit/pages/FWS/addVisited')
  await expect.element(stock).toHaveTextContent('15')
  const counts = practice.world.stockCounts.filter(({ dealerNcNo }) => dealerNcNo === uncounted.dealerNcNo)
  expect(counts).toMatchObject([{ status: '1', a0: '12', b0: '3' }])

  Object.assign(counts[0], { status: 0, isXg: 1 })
  await stock.click()
  await row('AGM启停系列').click()
  await field('AGM60-L2').fill('99')
  Object.assign(counts[0], { status: 1 })
  await tap('确认')
  await says('记录已有变化，请核对')
  await isOn(form)
  expect(counts).toMatchObject([{ a0: '12' }])
})

test('two phones that count the same series do not undo each other unseen', async () => {
  const practice = await openApp('/customerVisit/pages/inventory/inventoryList', 'transferPoint')
  const stored = practice.world.stockCounts.find(({ isXg }) => isXg === 1)!
  await tap('新增库存采集')
  await row('AGM启停系列').click()
  await field('AGM60-L2').fill('15')
  // What only the other phone has counted is taken over.
  Object.assign(stored, { a2: 30, a0: 50 })
  await tap('确认')
  await isOn(form)
  expect(stored).toMatchObject({ a1: '15', a2: '30', a0: '45' })

  await row('AGM启停系列').click()
  await field('AGM60-L2').fill('16')
  Object.assign(stored, { a1: 21, a0: 51 })
  await tap('确认')
  await says('AGM启停系列已有新的库存，是否修改？')
  await expect.element(page.getByRole('alertdialog')).toHaveTextContent('AGM60-L2：21 → 16')
  expect(stored.a1).toBe(21)
  await tap('修改')
  await isOn(form)
  expect(stored).toMatchObject({ a1: '16', a0: '46' })

  await expect.element(row('AGM启停系列')).toHaveTextContent('46')
  await field('仓库现有总库存只数').fill('320')
  stored.maxNum = 700
  await tap('提交')
  await tap('确定')
  await says('记录已有变化，请核对')
  await expect.element(field('仓库最大可囤积只数')).toHaveValue('700')
  await tap('提交')
  await tap('确定')
  await says('提交成功')
  expect(stored).toMatchObject({ maxNum: '700', nowNum: '320', status: '1' })
})

test('what is typed while a save is read back stays', async () => {
  const practice = await openApp(`/${form}`, 'provider')
  await field('仓库现有总库存只数').fill('50')
  let release = () => {}
  const released = new Promise<void>(resolve => (release = resolve))
  practice.override(save, (_request, next) => {
    practice.override(read, (_request, answer) => released.then(() => answer()))
    return next()
  })
  await tap('保存')
  await expect.poll(() => practice.world.stockCounts[0].nowNum).toBe('50')
  await field('仓库最大可囤积只数').fill('100')
  release()
  await says('保存成功,保存后还可修改')
  await expect.element(field('仓库最大可囤积只数')).toHaveValue('100')
})

test.each(['without an answer', 'on another phone'])('a count submitted %s still reaches its visit', async how => {
  const practice = await openApp('/customerVisit/pages/list', 'manager')
  await page.getByText('武汉江城联合蓄电池销售服务集团有限公司').click()
  const stock = row('Karsto本品库存采集')
  await stock.click()
  await isOn(form)
  await fillFigures()
  await field('本品总库存只数').fill('20')
  await field('其他品牌库存').fill('0')
  await count('AGM启停系列', { 'AGM60-L2': '12' })
  await count('EFB启停系列', { 'EFB60-L2': '3' })
  await isOn(form)
  await expect.element(row('EFB启停系列')).toHaveTextContent('3')

  const [stored] = practice.world.stockCounts
  if (how === 'on another phone') Object.assign(stored, { status: 1, isXg: 0 })
  else practice.loseAnswer(save, read)
  await tap('提交')
  await tap('确定')
  await says(how === 'on another phone' ? '记录已有变化，请核对' : '网络异常，提交结果未知')
  practice.restore()
  await tap('返回')
  await tap('确定')
  await isOn('customerVisit/pages/FWS/addVisited')
  await expect.element(stock).toHaveTextContent('15')
  // Not a second count of the same stock.
  await stock.click()
  await expect.element(field('仓库最大可囤积只数')).toBeDisabled()
})

test('a series counted first belongs to the dealer whose number was looked up', async () => {
  const info = encodeURIComponent(JSON.stringify({ user_id: uncounted.userId }))
  const practice = await openApp(`/${form}?type=2&info=${info}`, 'manager')
  await says('总体情况')
  practice.refuse('battery appUserService/queryBaseUserInfoById', '系统繁忙')
  await count('AGM启停系列', { 'AGM60-L2': '3' })
  await isOn(form)
  expect(practice.sent(save)).toMatchObject([{ dealerNcNo: uncounted.dealerNcNo, a0: '3' }])
})
