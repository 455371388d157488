/*
 * Checks the queries of the web shop addresses, which are built from the member and login held in
 * the global data.
 */
import { beforeEach, expect, test } from 'vitest'
import { globalData, resetGlobalData } from '@/app/globalData'
import type { LoginReply } from '@/common/session/records'
import { cartPage, packOrderPage, prizeOrderPage } from '@/jsIndex/webShop/address'

const queryOf = (address: string) => address.split('?')[1]

beforeEach(() => {
  // The global data is shared by the tests; without the reset, the employee set in one would still
  // be there in the next.
  resetGlobalData()
  globalData.memberAccount = { wholesaleId: '41' }
})

test('a prize order names the employee apart from the member', () => {
  const shop = 'dealerlvl=15&businessType=1&unit=krb&orderId=7&app=112'
  expect(queryOf(prizeOrderPage('7'))).toBe(`${shop}&userid=41&dealerid=41`)
  // With an employee logged in, ygUserId=9 takes the place of userid, while dealerid stays 41.
  globalData.loginReply = { YGuser: { userId: '9' } } as LoginReply
  expect(queryOf(prizeOrderPage('7'))).toBe(`${shop}&ygUserId=9&dealerid=41`)
})

test('one pack is ordered unless the opener says how many', () => {
  const order = (multiple?: string) => queryOf(packOrderPage({ bagType: '3', giftId: '', multiple }))
  // An empty multiple counts as not given and becomes 1.
  expect(order('')).toMatch(/^random=0\.\d+&bagType=3&giftId=&dealerId1=41&multiple=1$/)
  expect(order('4')).toContain('&multiple=4')
})

test('whoever is no member has no address there', () => {
  globalData.memberAccount = undefined
  expect([cartPage(), prizeOrderPage('7'), packOrderPage({})]).toEqual(['', '', ''])
})
