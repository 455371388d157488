import { expect, test } from 'vitest'
import { no } from '../../practice/practice'
import { openPhone, startSite, type Site } from './site'
import { logIn, openTab, pathOf, phoneOf, recyclingLogin, says, tap } from './tabs'

const orders = '/#/recycle/pages/batterySale/viewAllSaleList'

/** The backends forget a log-in, until its user logs in with a code. */
function expire(site: Site, account: string) {
  const { world, override } = site.backends.practice
  const phone = phoneOf(site, account)
  const known = [...world.tokens]
  world.tokens.clear()
  for (const call of ['appUserService/login', 'loginService/login'])
    override(`battery ${call}`, ({ fields }, next) => {
      if (fields.loginToken) return no('登录已过期，请重新登录')
      if ([fields.phone, fields.username].includes(phone))
        for (const [token, user] of known) world.tokens.set(token, user)
      return next()
    })
}

const ordinary = {
  start: '/',
  account: 'provider',
  other: 'shop',
  landing: '配送服务',
  form: '/#/sfa/pages/myCenter/changeMobile',
  field: '请输入手机号',
}
const recycling: typeof ordinary = {
  start: recyclingLogin,
  account: 'centre',
  other: 'driver',
  landing: '我的',
  form: '/#/recycle/pages/myCenter/cPnetx',
  field: '请输入新手机号码',
}

test.each([
  ['the ordinary log-in', ordinary],
  ['the recycling chain’s own log-in', recycling],
])(
  'after %s has expired, its user finds each tab as it was, and nobody else finds anything of it',
  { timeout: 120000 },
  async (_name, { start, account, other, landing, form, field }) => {
    const site = await startSite()
    const page = await openPhone(site)
    const tabs = [page, await openTab(page, start)]
    for (const tab of tabs) {
      await tab.goto(start)
      if (tab === page || start === recyclingLogin) await logIn(tab, phoneOf(site, account))
      await says(tab, landing)
      await tab.goto(form)
      await tab.getByPlaceholder(field).fill('13900000000')
    }
    expire(site, account)
    for (const tab of tabs) {
      await tab.goto(orders)
      await says(tab, '登录已过期，是否重新登录？')
      await tap(tab, '确定')
    }
    const [taken, kept] = tabs
    await logIn(taken, phoneOf(site, other))
    await says(taken, landing)
    expect(await taken.evaluate(() => JSON.stringify(sessionStorage))).not.toContain('13900000000')

    // The phone drops the app while its user reads the code.
    await kept.reload()
    await logIn(kept, phoneOf(site, account))
    await expect.poll(() => pathOf(kept)).toBe(orders.slice(2))
    await tap(kept, '返回')
    await expect.poll(() => kept.getByPlaceholder(field).filter({ visible: true }).inputValue()).toBe('13900000000')
  },
)
