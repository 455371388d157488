import { expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { codeOf, skus } from '../../practice/sales/goods'
import { button, isOn, openApp, reloadApp, says, tap } from '../app'

const form = '/qualityBattery/pages/batteryRepairs'
const entry = '/qualityBattery/pages/batteryEntrying'
const product = 'sfa repairOrder/getGoodsInfoByBarcode'
const [one, other] = [codeOf(skus.efb, 9001), codeOf(skus.agm60, 9002)]

const field = (name: string) => page.getByLabelText(name, { exact: true })
const code = () => field('*电池条码')

async function openEntry() {
  const practice = await openApp(form, 'shop')
  await tap('+新增录入')
  await isOn(entry)
  return practice
}

async function scan(text: string) {
  await tap('扫码')
  await tap('输入编码')
  await page.getByPlaceholder('请输入编码').fill(text)
  await tap('确定')
}

test('a scanned battery is found; a listed one is refused', async () => {
  await openEntry()
  await scan('http://label.example/')
  await says('不支持扫描此二维码')
  await scan(one)
  await says(/^55D23L/)
  await says('0.78/17.6')
  await tap('保存')
  await isOn(form)
  await tap('+新增录入')
  await scan(`http://label.example/?s=${one}`)
  await says('此电池已录入')
  await expect.element(code()).toHaveValue('')
})

test('a battery is saved with the product of its own code, however late that comes', async () => {
  const practice = await openEntry()
  await tap('保存')
  await says('请输入电池条码')
  await code().fill('NO-1')
  await field('电压').click()
  await says('该条码匹配不到产品')
  await tap('保存')
  await says('条码错误请重新输入')

  await code().fill(one)
  await field('电压').fill('10.8')
  await says(/^55D23L/)
  // Once more the same code: nothing measured is lost.
  await code().click()
  await userEvent.tab()
  await expect.element(field('电压')).toHaveValue('10.8')

  let answer = () => {}
  const held = new Promise<void>(resolve => (answer = resolve))
  practice.override(product, async (_, next) => {
    await held
    return next()
  })
  await code().fill(other)
  await tap('保存')
  await says('加载中')
  answer()
  await isOn(form)
  await says(/^AGM60/)
  await expect.element(page.getByText('10.8')).not.toBeInTheDocument()
})

test('refused or lost look-ups stop the saving with their text', async () => {
  const practice = await openEntry()
  practice.override(product, () => ({ status: -1, data: null, msg: '接口维护中' }))
  await code().fill(one)
  await tap('保存')
  await says('接口维护中')
  practice.lose(product)
  await tap('保存')
  await says('网络异常')
  practice.restore()
  await tap('保存')
  await isOn(form)
  await expect.element(button(one)).toBeVisible()
})

test('a reload on the way loses neither the entry nor the form behind it', async () => {
  await openApp(form, 'shop')
  await field('提报备注').fill('鼓包')
  await tap('+新增录入')
  await code().fill(one)
  await field('电压').fill('10.8')
  await says(/^55D23L/)
  await reloadApp()
  await expect.element(code()).toHaveValue(one)
  await tap('保存')
  await isOn(form)
  await says('10.8')
  await expect.element(field('提报备注')).toHaveValue('鼓包')

  await tap(one)
  await expect.element(field('电压')).toHaveValue('10.8')
  await reloadApp()
  await tap('返回')
  await isOn(form)
  await expect.poll(() => button(one).elements()).toHaveLength(1)
})
