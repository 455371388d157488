/*
 * Follows one battery through its warranty: the provider delivers it, the shop registers it to its
 * owner, the owner reports it and the provider replaces it. The practice object carries the
 * battery's history from step to step, so the order cannot be changed. The battery's code and the
 * owner's phone number link the steps.
 */
import { beforeEach, expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { startPractice } from '../../practice'
import { labelAddress } from '../../practice/cloud/goods'
import { codeOf, skus } from '../../practice/sales/goods'
import { sampleOrders } from '../../practice/sales/samples'
import { button, isOn, leaveOutPauses, openBox, openLink, says, tap } from '../app'
import { closeScanner, enterCode, withoutCamera } from '../sfa/scanner'
import { answer, enter, roleHome, useCamera } from './road'

leaveOutPauses()

useCamera()
beforeEach(withoutCamera)

const owner = '13900000888'
/**
 * Two units of the same product with different codes, so the report can be checked for both the
 * old battery and the new.
 */
const [sold, replacement] = [1, 2].map(number => codeOf(skus.agm60, number))
const battery = page.getByRole('region', { name: '电池信息1' })

async function pick(row: string, option: string) {
  await battery.getByRole('button', { name: row }).click()
  await tap(option)
}

test('a delivered battery gets its warranty card, is reported by its owner, and replaced', async () => {
  const practice = startPractice()
  await enter('provider', practice, roleHome)
  await openBox('新电池', '配送订单')
  await page.getByText(practice.world.salesOrders.get(sampleOrders.toTake)!.orderNo).click()
  await tap('确认接单')
  await tap('扫码送货')
  await tap('电池扫码')
  await enterCode(labelAddress(sold))
  await closeScanner()
  await tap('确认送达')
  await answer('是否确认扫码这1只电池')
  await says('1只电池配送成功！')

  await enter('shop', practice, roleHome)
  await button('扫一扫').first().click()
  await tap('输入编码')
  await enterCode(labelAddress(sold))
  await tap('生成电子全国联保卡')
  await page.getByPlaceholder('请填写车主电话').fill(owner)
  await tap('获取验证码')
  // The countdown shows that the code was requested. Before that the practice world may hold none
  // for this number, and the next line would fail.
  await says(/^\d\d秒$/)
  await page.getByPlaceholder('请输入验证码').fill(practice.world.codes.get(owner)!)
  await tap('提交')
  await isOn('/partner/pages/psH5/psd')

  // The owner comes in by a link of the practice page, found by the start of its text, and not
  // through enter.
  const links = practice.areas.flatMap(area => area.links)
  await openLink(
    links.find(({ text }) => text.startsWith('全国联保提报'))!,
    practice,
  )
  await page.getByPlaceholder('请输入车主姓名').fill('周正')
  await page.getByPlaceholder('请输入车主手机号').fill(owner)
  await tap('自动定位')
  await tap('确定')
  await says('湖北省/武汉市/江岸区')
  await battery.getByRole('textbox', { name: '电池条码' }).fill(sold)
  // Leaving the field comes before the product's description is expected, which must appear before
  // the report is submitted.
  await userEvent.tab()
  await says('AGM60-L2 12V60Ah/启停/Karsto')
  await tap('提交')
  await says('提交成功')

  await enter('provider', practice, roleHome)
  await openBox('质量售后', '联保单检测')
  // A locator is looked up anew on each use, so the same one finds the report again under the tab
  // of inspected reports.
  const report = page.getByRole('button', { name: `周正/${owner}` })
  await report.click()
  await says(sold)
  await battery.getByPlaceholder('请输入电压').fill('9.8')
  await battery.getByPlaceholder('请输入电导').fill('120')
  await pick('检测结果', '更换电池')
  await pick('是否更换', '是')
  await battery.getByRole('button', { name: /^扫码/ }).click()
  await tap('输入编码')
  await enterCode(labelAddress(replacement))
  await battery.getByRole('button', { name: '添加照片' }).click()
  await expect.element(battery.getByRole('button', { name: '查看照片1' })).toBeVisible()
  await tap('提交')
  await page.getByRole('tab', { name: '已检测' }).click()
  await report.click()
  await says(sold)
  await says(replacement)
})
