import { expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { goBack, openPage } from '@/app/stack'
import { openApp } from '../app'

const landing = '/cloud/pages/deliver/deliveryItem'
const count = 'order distribute.frame.service/queryDistributeTotalNumByCategory'
const register = 'battery appUserService/updateUserCfg'

test('the landing counts the open jobs on every return, and keeps its count when no answer comes', async () => {
  const practice = await openApp(landing, 'provider')
  const badge = () =>
    page.getByRole('button', { name: '配送服务' }).element().textContent.replace('配送服务', '').trim()
  const back = async (biz: object | undefined) => {
    openPage('/cloud/pages/deliver/myHome')
    practice.override(count, () => {
      if (!biz) throw new Error('lost')
      return { biz }
    })
    const asked = practice.sent(count).length
    goBack()
    await vi.waitFor(() => expect(practice.sent(count)).toHaveLength(asked + 1))
  }
  await back({ returnCode: '1', data: { c_peisong: '12', c_daodian: 4 } })
  await vi.waitFor(() => expect(badge()).toBe('12'))
  await back(undefined)
  await back({ returnCode: '-1', rmk: '系统繁忙' })
  expect(badge()).toBe('12')
  await back({ returnCode: '1', data: { c_daodian: 4 } })
  await vi.waitFor(() => expect(badge()).toBe(''))
})

test.each([
  ['101', [{ userId: '101', userType: 'sfa' }]],
  ['', []],
])('a log-out takes the phone of the sales user "%s" off the push list, and waits for nobody', async (user, sent) => {
  const practice = await openApp('/cloud/pages/deliver/myHome', 'provider')
  localStorage.setItem('devicePushId', 'phone')
  localStorage.setItem('pushUserId', user)
  practice.lose(register)
  await page.getByText('退出登录').click()
  await expect.element(page.getByPlaceholder('请输入手机号')).toBeVisible()
  expect(practice.sent(register)).toEqual(sent)
  expect([localStorage.getItem('devicePushId'), localStorage.getItem('pushUserId')]).toEqual(['phone', user])
})
