/*
 * Runs the practice on several set days, to make sure that its records follow the calendar and
 * don't leave the app's month views empty. Each test sets the clock through practiceOn, which then
 * starts a practice and connects it to the app's http. The first test asks for everything that
 * opens on the present month, the second compares last month's bill with the orders it covers.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { callOrderServer, requests } from '@/common/requests/backend'
import { monthOf, monthRange } from '@/common/values/dates'
import { http } from '@/platform/http'
import { startPractice } from '../../practice/index'
import { fieldRep } from '../../practice/sales/dealers'
import { idsOf, tokenOf, userByAccount } from '../../practice/users'
import { topDealerId } from '../../practice/wallet/records'
import { ask } from './ask'

/**
 * Days on which month arithmetic tends to slip: the end of a year, the first minute of the next,
 * the last minute of a 31-day month and a leap day, with an ordinary mid-month day among them.
 */
const days = ['2026-12-28 09:00', '2027-01-01 00:01', '2027-01-15 12:00', '2027-05-31 23:59', '2028-02-29 12:00']
const dealerId = idsOf(topDealerId).dealer

// Only Date is replaced, so timers keep running and awaited requests can finish.
beforeEach(() => vi.useFakeTimers({ toFake: ['Date'] }))
afterEach(() => {
  vi.useRealTimers()
  // The token lives in the shared requests object and would otherwise stay for the next test.
  requests.setToken('')
})

function practiceOn(day: string) {
  // The clock has to be set before the practice starts, so that records dated from the present day
  // fit it.
  vi.setSystemTime(new Date(day))
  const practice = startPractice()
  http.send = practice.send
  return practice
}

it.each(days)('%s: what opens on the present month has records', async day => {
  const { world } = practiceOn(day)
  const month = monthOf(Date.now())
  const [first, last] = monthRange(month)!
  const { userId } = userByAccount(world, 'provider')!.record
  requests.setToken(tokenOf(userId!))

  for (const status of ['0', '12', '3']) {
    const asked = { dealerId, addTime: month, status }
    const { biz } = await callOrderServer('order.base.service', 'queryXCXTradeOrderHhd', asked)
    // Having a property '0' means that the list holds at least one entry.
    expect(biz.data, `notes ${status}`).toHaveProperty('0')
  }

  const period = { orderTimeStart: `${first} 00:00:00`, orderTimeEnd: `${last} 23:59:59` }
  for (const orderStatus of ['0', '3', '4']) {
    const { data } = await ask('appBtService/findBtOrderPage', { userId, orderStatus, page: 1, limit: 10, ...period })
    expect(data, `instalments ${orderStatus}`).toHaveProperty('0')
  }

  const visits = await ask<{ list1: { s1: number }[] }>('vlmVisit/queryFwsVisit', { userId, month })
  expect(visits.data.list1[0].s1).toBeGreaterThan(0)

  const cards = { userId, dealerId: idsOf(userId!).points, startDay: first, page: 1, limit: 10 }
  expect((await ask('zbkController/queryUserZbkMonthList', cards)).data).toHaveProperty('0')

  const report = await requests.sfa('report/querySfaDealerList', { managerId: fieldRep.userId, dateTime: month })
  // newCount is a text and needs a digit other than 0. saleCount is a number, so a check of its
  // own rules out zero.
  expect(report.data).toMatchObject({ newCount: expect.stringMatching(/[1-9]/), saleCount: expect.any(Number) })
  expect(report.data).not.toMatchObject({ saleCount: 0 })
})

it.each(days)('%s: the bill of last month waits for its dealer, and is the sum of its orders', async day => {
  const { world } = practiceOn(day)
  const bill = [...world.bills.values()].find(each => each.dealerId === dealerId)!
  // The bill's id is the dealer's id followed by last month without its dash: on 2027-01-01 it
  // ends in 202612, so the step back must cross the year.
  expect(bill).toMatchObject({ dtStatus: '2', dedId: dealerId + monthOf(Date.now(), -1).replace('-', '') })
  const { dedId } = bill
  const { biz } = await callOrderServer('dealer.wallet.service', 'queryDeductionTotalInfo', { dealerId, dedId })
  const orders = [...world.settlements.values()].filter(row => row.dedId === dedId)
  expect(biz.data).toMatchObject({ dtMoney: 907.75, refundCountd: 1 })
  expect(orders.reduce((total, { amount }) => total + amount, 0)).toBe(907.75)
})
