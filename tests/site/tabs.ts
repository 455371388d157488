import type { Page } from 'playwright'
import { practiceCode, recyclingUserByAccount, userByAccount } from '../../practice/users'
import type { Site } from './site'

// How the tests of several tabs and users go about.

export const recyclingLogin = '/#/recycle/pages/login/login'

export const says = (page: Page, text: string) => page.getByText(text).filter({ visible: true }).first().waitFor()
export const tap = (page: Page, name: string) =>
  page.getByRole('button', { name, exact: true }).filter({ visible: true }).first().click()
export const pathOf = (page: Page) => page.evaluate(() => location.hash.slice(1).split('?')[0])

/** Another tab of the same phone, as a link in a chat opens one. */
export async function openTab(page: Page, address: string) {
  const tab = await page.context().newPage()
  await tab.goto(address)
  return tab
}

export async function logIn(page: Page, phone: string) {
  await page.getByPlaceholder('请输入手机号').filter({ visible: true }).fill(phone)
  await page.getByPlaceholder('请输入验证码').filter({ visible: true }).fill(practiceCode)
  await tap(page, '登录')
}

/** The number by which an account logs in, to the recycling chain or the ordinary way. */
export const phoneOf = ({ backends: { practice } }: Site, account: string) =>
  recyclingUserByAccount(practice.world, account)?.battery.userMobile ??
  userByAccount(practice.world, account)!.record.userContactPhone!
