/*
 * Follows a delivery job from its assignment to its payment: the dealer takes it on, drives,
 * photographs, enters the batteries and completes it, then finds the fee in the wallet. Both
 * halves share one practice object, so the wallet shows the job just done.
 */
import { expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { startPractice } from '../../practice'
import { isOn, leaveOutPauses, says, tap } from '../app'
import { answer, enter, useCamera } from './road'

leaveOutPauses()

/**
 * Its hooks also restore the replaced click after the test.
 */
const takePhotos = useCamera()

test('a dealer takes a delivery job to its end, and finds its money in the wallet', async () => {
  // The customer is called.
  vi.spyOn(HTMLAnchorElement.prototype, 'click').mockImplementation(() => {})
  const practice = startPractice()
  await enter('topdealer', practice)
  await page.getByText('配送服务').click()
  await page.getByText(/710001$/).click()
  await page.getByRole('button', { name: /^1390000/ }).click()
  await tap('派单')
  await page.getByText(/^龚立新/).click()
  await answer('确定自己进行服务？')
  await answer(/^派单后60分钟内/)
  await tap('开始配送')
  await answer(/确认后该订单即已发货/)
  await tap('立即出发')
  await answer(/是否确认现在立即出发/)
  await tap('已到达')
  await answer('是否已到达目的地？')
  // The clock moves on by 2001 ms after each photo, so the app's pause between photos costs no
  // waiting.
  await takePhotos('预检图片', '车牌', '安装中', '安装完成')
  for (const code of ['KS2610220003', 'KS2610220004']) {
    await page.getByPlaceholder('请输入电池码').fill(code)
    await tap('查询')
    await says(new RegExp(code))
  }
  await tap('服务完成')
  await says('服务成功')

  await enter('topdealer', practice, '/cloud/pages/psH5/index')
  await tap('配送结算')
  await page.getByRole('button', { name: '配送完成未结算' }).click()
  await page.getByText(/月共/).first().click()
  // The digits in the middle may vary, while the end, 710001, identifies the job chosen above.
  const row = page.getByRole('article').filter({ hasText: /订单号：VD\d{6}710001/ })
  await expect.element(row).toHaveTextContent('+85')
  await row.click()
  await isOn('/cloud/pages/wallet/orderDetail')
  await says('配送成功')
  await says(/结算单价：￥85.00$/)
})
