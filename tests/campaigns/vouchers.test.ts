/*
 * Checks the plain functions behind the voucher pages: the sums of the ledger, the card of a
 * shared link and the titles on each tab.
 */
import { expect, test } from 'vitest'
import { readQuery } from '@/app/registry'
import { ledgerFigures, shareCard, voucherTabs } from '@/campaigns/vouchers/vouchers'

test('the last row of a kind counts, and unknown kinds add up', () => {
  // Of the two 转入 rows the later 30.5 replaces 20. The rows without a figure of their own add up
  // to 0.3, not 0.30000000000000004.
  const sums = [
    { info: 'Karsto券转入', price: 20 },
    { info: 'Karsto券转入', price: '30.5' },
    { info: '京东白条补贴Karsto券', price: 0.1 },
    { info: '新活动', price: '0.2' },
    { info: 'Karsto券使用', price: -45 },
  ]
  expect(ledgerFigures(sums)).toEqual({
    质保卡: 0,
    转赠入: '30.5',
    以旧换新: 0,
    其他入: '0.3',
    转赠出: 0,
    购电池: -45,
    过期: 0,
  })
})

test('a name does not cut the link', () => {
  // Unescaped, & and # would split or cut the query, and a bare % would upset its decoding.
  const recordName = 'A&B 汽修#1=50%'
  const { title, path } = shareCard(8301, '42.5', { userId: '100101', userType: 'FWS', recordName })
  expect(title).toBe('A&B 汽修#1=50%给你发了42.5元的Karsto券')
  expect(readQuery(path.split('?')[1]!)).toEqual({
    path: 'ticket',
    ticketId: '8301',
    ticketUserId: '100101',
    ticketUserName: recordName,
  })
})

test.each([
  [0, '驻车空调以旧换新活动', '以旧换新券'],
  [0, '质保卡', 'Karsto券'],
  [0, undefined, ''],
  [1, '以旧换新', 'Karsto券30元'],
  [3, '以旧换新', 'Karsto券'],
])('on tab %s a voucher from "%s" is titled "%s"', (tab, sm, title) => {
  // Only the second tab puts the price into the title; the first goes by the origin, and an
  // unknown one gives no title.
  expect(voucherTabs[tab]!.titleOf!({ id: 1, price: 30, sm })).toBe(title)
})
