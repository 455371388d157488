import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { startPractice } from '../../practice'
import { companies, unitOf } from '../../practice/oldBatteries/units'
import type { Practice } from '../../practice/practice'
import { button, correctAfterLostAnswer, isOn, openApp, reloadApp, says, tap } from '../app'

const pages = '/recycle/pages/relationHSWD'
const outlets = 'battery BaseRecordInfoService/queryRecordRelationList'
const update = 'battery BaseRecordInfoService/updateRecordRelation'
const goods = 'battery BaseRecordInfoService/queryRecordRelationInfo'

const shop = '江岸区宏顺汽车维修店'
const outlet = '硚口区利民废旧电池回收网点'
const sczxId = companies.provider

const box = (name: string) => page.getByRole('checkbox', { name })
const linked = ({ world }: Practice) => world.centreLinks.map(link => unitOf(world, link.hswdId)!.name)

function withoutLinks() {
  const practice = startPractice()
  const { users } = practice.world
  practice.world.centreLinks = []
  // Two candidates, so that both are on the screen.
  for (const [id, { record }] of users)
    if (record.userType === 'ZDS' && record.userRecordName !== shop) users.delete(id)
  return practice
}

test('a centre links two outlets and unlinks one', async () => {
  const practice = await openApp(`${pages}/relationHSWD`, 'centre', withoutLinks())
  await says('暂未关联回收网点，关联后才可从回收网点回收旧电，请尽快维护。')
  await expect.element(button('取消关联')).not.toBeInTheDocument()
  await tap('添加关联回收网点')
  await expect.element(box(shop)).toBeVisible()
  await page.getByRole('searchbox').fill('利民')
  await expect.element(box(shop)).not.toBeInTheDocument()
  await box(outlet).click()
  await box(outlet).click()
  await tap('批量添加关联回收网点')
  await says('未勾选关联回收网点')

  await box(outlet).click()
  await tap('清空')
  await expect.element(box(outlet)).not.toBeChecked()
  await box(shop).click()
  await page.getByText(outlet).click()
  await tap('批量添加关联回收网点')
  await says('已关联2家回收网点')
  expect(practice.sent(update)).toEqual([{ type: '1', sczxId, hswdId: `${companies.shop},${companies.outlet}` }])

  await tap('取消关联')
  await says('未勾选取消关联的回收网点')
  await box(shop).click()
  await tap('取消关联')
  await says('已关联1家回收网点')
  expect(linked(practice)).toEqual([outlet])
})

test('unlinking: reloaded, refused and lost it keeps the ticks; a lost answer is looked up', async () => {
  const practice = await openApp(`${pages}/relationHSWD`, 'centre')
  await box(outlet).click()
  await reloadApp()
  practice.refuse(update, '该网点有未完成的订单')
  await tap('取消关联')
  await says('该网点有未完成的订单')
  practice.lose(update)
  await tap('取消关联')
  await says('网络异常，提交结果未知')
  expect(linked(practice)).toEqual([outlet, shop])
  practice.loseAnswer(update)
  await tap('取消关联')
  await says('已关联1家回收网点')
  expect(linked(practice)).toEqual([shop])
})

test('an outlet that was unticked after a lost answer is not passed over: the list shows it unlinked', async () => {
  const practice = await openApp(`${pages}/relationHSWD`, 'centre')
  await box(outlet).click()
  await box(shop).click()
  await correctAfterLostAnswer(
    practice,
    [update, outlets],
    () => tap('取消关联'),
    () => box(shop).click(),
  )
  await says('记录已有变化，请核对')
  await expect.element(box(shop)).not.toBeInTheDocument()
  expect(practice.sent(update)).toHaveLength(1)
})

test('linking: reloaded, refused and lost it stays on the page; a lost answer is looked up', async () => {
  const practice = await openApp(`${pages}/relationHSWD`, 'centre', withoutLinks())
  await tap('添加关联回收网点')
  await box(outlet).click()
  await reloadApp()
  practice.refuse(update, '该网点已停用')
  await tap('批量添加关联回收网点')
  await says('该网点已停用')
  practice.lose(update)
  await tap('批量添加关联回收网点')
  await says('网络异常，提交结果未知')
  await isOn(`${pages}/addRan`)
  practice.loseAnswer(update)
  await tap('批量添加关联回收网点')
  await says('已关联1家回收网点')
  expect(linked(practice)).toEqual([outlet])
})

test('another city is searched with the same text', async () => {
  const practice = await openApp(`${pages}/addRan`, 'centre')
  await page.getByRole('searchbox').fill('汽修')
  await tap('武汉市')
  const beijing = page.getByRole('dialog').getByText('北京市')
  await expect.element(page.getByRole('dialog').getByText('武汉市')).toBeVisible()
  ;(beijing.element() as HTMLElement).click()
  await expect.element(beijing.nth(1)).toBeVisible()
  await tap('确定')
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument()
  await expect.element(button('北京市')).toBeVisible()
  await says('暂未搜索到可关联回收网点')
  const asked = { recordId: sczxId, type: '2', hswdmc: '汽修' }
  expect(practice.sent(outlets).slice(-2)).toEqual([
    { ...asked, cityId: '420100' },
    { ...asked, cityId: '110100' },
  ])
})

test('an outlet shows its batteries by type, also after a reload', async () => {
  const practice = await openApp(`${pages}/relationHSWD`, 'centre')
  await page.getByText(shop).click()
  for (const text of ['待销售(5只)', '57.9千克', '36片极板', '215安时']) await says(text)
  await page.getByRole('tab', { name: '已销售(0只)' }).click()
  await says('暂无已销售旧电')
  expect(practice.sent(goods)).toEqual(['1', '2'].map(type => ({ hswdId: companies.shop, sczxId, type })))
  expect(practice.sent(outlets)).toHaveLength(1)

  await reloadApp()
  await says(shop)
  await says('暂无已销售旧电')
  practice.world.centreLinks = []
  await reloadApp()
  await says('未找到该回收网点')
})
