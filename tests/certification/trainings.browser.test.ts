import { beforeEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { closeTopLayer } from '@/app/layers'
import { startPractice } from '../../practice'
import type { Practice } from '../../practice/practice'
import { button, choose, isOn, openApp, reloadApp, says, tap } from '../app'
import { enterCode, withoutCamera } from '../sfa/scanner'

const home = '/home/pages/newHome'
const list = '/certificationShop/pages/rzdAfterSale/list'
const detail = '/certificationShop/pages/rzdAfterSale/detail'
const sign = 'battery rzdAfterService/userSign'
const save = 'battery rzdAfterService/saveUser'
const read = 'battery rzdAfterService/queryRzdAfterTrainDetail'

const field = (label: string) => page.getByLabelText(label, { exact: true })
const closeCode = () => tap('关闭')
const trainingOf = (practice: Practice, userId: string) =>
  [...practice.world.trainings.values()].find(training => training.userId === userId)!

beforeEach(() => page.viewport(375, 812))
beforeEach(() => {
  // Every tap comes a second after the last one.
  let skipped = 0
  const now = performance.now.bind(performance)
  const clock = vi.spyOn(performance, 'now').mockImplementation(() => now() + (skipped += 1000))
  return () => clock.mockRestore()
})

async function openHome(account: string, practice = startPractice()) {
  const opened = openApp(home, account, practice)
  localStorage.setItem('guideFlagMenu', 'true')
  return opened
}

/** The shop scans the trainer's code with its own log-in. */
async function answer(practice: Practice, name: '同意' | '拒绝') {
  withoutCamera()
  await openHome('shop', practice)
  await button('扫一扫').first().click()
  await button('输入编码').click()
  await enterCode('rzd&100201&5201&江岸区宏顺汽车维修店')
  await tap(name)
  await says(`已${name}`)
}

test('an engineer trains a shop, which refuses first and then agrees', async () => {
  const practice = await openHome('engineer')
  await page.getByText('认证店售后培训').click()
  await isOn(list)
  await page.getByPlaceholder('输入名称/联系人/手机号搜索').fill('刘敏')
  await tap('搜索')
  await tap('江岸区宏顺汽车维修店')
  await isOn(detail)

  await tap('出示二维码')
  await says('请先进行签到')
  practice.refuse(sign, '今日不可签到')
  await tap('到店签到')
  await says('今日不可签到')
  practice.lose(sign)
  await tap('到店签到')
  await says('网络异常，提交结果未知')
  practice.loseAnswer(sign)
  await tap('到店签到')
  await says('签到成功')
  await says('培训中')
  expect(practice.sent(sign)).toHaveLength(3)

  await field('联系人').fill('刘小敏')
  await field('联系电话').fill('+86 138 0000 0002 ')
  await choose('是否经销商', '否')
  await tap('出示二维码')
  await says('救援备案信息有修改未保存，认证店同意后将无法保存')
  const reads = practice.sent(read).length
  await closeCode()
  await expect.poll(() => practice.sent(read).length).toBe(reads + 1)
  await reloadApp()
  await expect.element(field('联系人')).toHaveValue('刘小敏')
  await tap('保存')
  await says('请选择真实认证店')
  await choose('是否真实认证店', '是')
  practice.refuse(save, '系统繁忙')
  await tap('保存')
  await says('系统繁忙')
  practice.restore()
  await expect.element(page.getByText('系统繁忙')).not.toBeInTheDocument()
  await tap('保存')
  await says('保存成功')
  expect(practice.sent(save).at(-1)).toEqual({
    id: '5201',
    recordName: '江岸区宏顺汽车维修店',
    contactName: '刘小敏',
    contactPhone: '13800000002',
    address: '江岸区解放大道 1560 号附 6 号',
    lng: '114.306218',
    lat: '30.631904',
    isJxs: '否',
    isZsRzd: '是',
  })

  await answer(practice, '拒绝')
  await openApp(`${detail}?user_id=100201`, 'engineer', practice)
  await says('认证店已拒绝，请重新出示二维码给认证店确认')
  await tap('出示二维码')
  await expect.element(page.getByRole('img', { name: '二维码' })).toBeVisible()

  await answer(practice, '同意')
  await openApp(`${detail}?user_id=100201`, 'engineer', practice)
  await says('认证店已同意')
  await says('刘小敏')
  expect(button('保存').elements()).toEqual([])
})

test('a save puts nothing of a colleague’s back, and is none once the shop is trained', async () => {
  const practice = await openApp(`${detail}?user_id=100233`, 'engineer')
  const training = trainingOf(practice, '100233')
  await field('联系人').fill('佟小富')
  training.contact_phone = '13900000001'
  await tap('保存')
  await says('保存成功')
  expect(training).toMatchObject({ contact_name: '佟小富', contact_phone: '13900000001' })

  await field('联系人').fill('佟大富')
  training.rzStatus = 3
  await tap('保存')
  await says('记录已有变化，请核对')
  await expect.element(button('保存')).not.toBeInTheDocument()
  expect(training).toMatchObject({ contact_name: '佟小富' })
})

test('a place from the map is filed as stored shops have theirs, and no save moves it again', async () => {
  const practice = await openApp(`${detail}?user_id=100233`, 'engineer')
  await tap('重新定位')
  await page.getByRole('option').first().click()
  await tap('确定')
  await expect.element(field('门店地址')).not.toHaveValue('西陵区东山大道 123 号')
  for (const times of [1, 2]) {
    await tap('保存')
    await expect.poll(() => practice.sent(save)).toHaveLength(times)
    await says('保存成功')
    await expect.element(page.getByText('保存成功')).not.toBeInTheDocument()
  }
  const [first, second] = practice.sent(save)
  expect(second).toEqual(first)
  // The phone is at 30.59276, 114.30525 of the satellites' system.
  expect(Number(first.lat)).toBeCloseTo(30.5965, 2)
  expect(Number(first.lng)).toBeCloseTo(114.3173, 2)
})

test('a shop whose place nobody knows can be trained, one at the other end of the world can’t', async () => {
  const practice = startPractice()
  await openApp(`${detail}?user_id=110003`, 'engineer', practice)
  await tap('到店签到')
  await says('签到成功')

  Object.assign(trainingOf(practice, '100201'), { user_lat: '-34.6', user_lng: '-58.4' })
  await openApp(`${detail}?user_id=100201`, 'engineer', practice)
  await tap('到店签到')
  await says('不在签到范围，无法进行签到')
  expect(practice.sent(sign)).toEqual([{ userId: '110003' }])
  closeTopLayer()
})
