import type { Page } from 'playwright'
import { expect, test } from 'vitest'
import { openPhone, startSite } from './site'
import { logIn, openTab, pathOf, phoneOf, recyclingLogin, says, tap } from './tabs'

const jobs = '/#/cloud/pages/DistributionList/DistributionList'

/** The phone drops a tab that lies in the background: what it kept is found again once it comes to the front. */
async function sleep(tab: Page) {
  const address = tab.url()
  await tab.goto('about:blank')
  return async () => {
    await tab.goBack()
    expect(tab.url().split('#')[0]).toBe(address.split('#')[0])
  }
}

test(
  'a log-out ends in every tab, also in one that slept until the next user had logged in',
  { timeout: 120000 },
  async () => {
    const site = await startSite()
    const page = await openPhone(site)
    await page.goto('/')
    await logIn(page, phoneOf(site, 'provider'))
    await says(page, '配送服务')
    const [list, sleeping] = [await openTab(page, jobs), await openTab(page, jobs)]
    for (const tab of [list, sleeping]) await says(tab, '700101')
    const wake = await sleep(sleeping)

    await tap(page, '我的')
    await tap(page, '退出登录')
    const { arrivals } = site.backends
    const before = arrivals.length
    for (const tab of [page, list]) await tab.getByPlaceholder('请输入手机号').waitFor()
    await list.reload()
    await list.getByPlaceholder('请输入手机号').waitFor()

    await logIn(page, phoneOf(site, 'shop'))
    await says(page, '配送服务')
    await wake()
    await says(sleeping, '配送服务')
    expect(await pathOf(sleeping)).toBe('/cloud/pages/deliver/deliveryItem')
    expect(arrivals.slice(before).filter(({ headers }) => headers.token === 'practice-100101')).toEqual([])
  },
)

test('a log-in that is refused for its role ends no other tab', async () => {
  const site = await startSite()
  const page = await openPhone(site)
  await page.goto('/')
  await logIn(page, phoneOf(site, 'provider'))
  await says(page, '配送服务')
  const other = await openTab(page, '/#/pages/login/login')
  await logIn(other, phoneOf(site, 'manager'))
  await says(other, '该角色暂时无法登录')
  await page.reload()
  // The box of the menu may have the number of open jobs by now.
  await page.getByRole('button', { name: '配送服务' }).click()
  await says(page, '700101')
})

test('the recycling chain’s own log-in ends in every tab, and no main one with it', async () => {
  const site = await startSite()
  const page = await openPhone(site)
  await page.goto('/')
  await logIn(page, phoneOf(site, 'provider'))
  await says(page, '配送服务')
  const [party, second] = [await openTab(page, recyclingLogin), await openTab(page, recyclingLogin)]
  for (const tab of [party, second]) {
    await logIn(tab, phoneOf(site, 'centre'))
    await says(tab, '我的')
  }
  await tap(party, '我的')
  await tap(party, '退出登录')
  for (const tab of [party, second]) await says(tab, '切换密码登录')
  await page.reload()
  await says(page, '配送服务')
})
