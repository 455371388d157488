import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { topPage } from '@/app/stack'
import { startPractice } from '../../practice'
import { fitmentPage, fitmentSample } from '../../practice/wallet/fitment'
import { button, openApp, says, tap } from '../app'

const report = 'order carModels.dealer.service/addBaseModelsMatchingCorrect'

test('a battery that does not fit is reported', async () => {
  const practice = await openApp(fitmentPage, 'provider', startPractice(), undefined, fitmentSample)
  await tap('提交')
  await says('请选择要纠错的问题类型')
  // "确定" alone takes the first one, "取消" changes nothing.
  await page.getByText('去选择').click()
  await tap('确定')
  await says('车型适配有问题')
  await page.getByText('重新选择').click()
  await page.getByRole('radio', { name: '图片与实物不符' }).click()
  await tap('取消')
  await says('车型适配有问题')
  await page.getByText('重新选择').click()
  await expect.element(page.getByRole('radio', { name: '图片与实物不符' })).toBeChecked()
  await tap('确定')
  await says('图片与实物不符')

  practice.refuse(report, '该车型已在核对中')
  await tap('提交')
  await says('该车型已在核对中')
  practice.restore()
  await tap('提交')
  await says('提交成功')
  await expect.element(button('提交')).toBeDisabled()
  const { sku, pp, cj, cx, pl } = fitmentSample.paraObj
  expect(practice.world.fitmentReports).toEqual([
    expect.objectContaining({
      userId: '600101',
      dicName: '图片与实物不符',
      content: '',
      type: 2,
      goodsSku: sku,
      pp,
      cj,
      cx,
      pl,
    }),
  ])
  await expect.poll(() => topPage()?.path, { timeout: 4000 }).not.toContain('adaptiveCorrect')
})

test('without a car there is no form', async () => {
  await openApp(fitmentPage, 'provider')
  await says('没有要纠错的车型')
  await expect.element(button('提交')).not.toBeInTheDocument()
})
