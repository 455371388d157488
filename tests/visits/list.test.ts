import { afterEach, expect, test, vi } from 'vitest'
import { globalData, resetGlobalData } from '@/app/globalData'
import { resolveTarget } from '@/app/registry'
import type { UserType } from '@/common/session/records'
import { markersIn, pinsOf } from '@/customerVisit/lists/nearby'
import { managedCities } from '@/customerVisit/lists/outsider'
import { pageOf, periodBounds } from '@/customerVisit/lists/visits'

afterEach(resetGlobalData)
afterEach(() => void vi.useRealTimers())

/** "7" stands for the employer, "9" for the employee at work in its name. */
const logIn = (userType: UserType, isEmployee = false) =>
  (globalData.loginReply = {
    user: { userId: '7', userType },
    sysPlatform: {},
    ...(isEmployee && { YGuser: { userId: '9', userType: 'YG' } }),
  })

const detail = 'YWY/visited/detail'
test.each<[kind: number, status: number | string, visitor: string, employee: boolean, page: string]>([
  [1, 1, '7', false, 'FWS/addVisited'],
  [1, '2', '7', false, 'FWS/zDetail'],
  [1, 1, '8', false, 'FWS/zDetail'],
  [1, '1', '9', true, 'FWS/addVisited'],
  [1, 1, '7', true, 'FWS/zDetail'],
  [2, 1, '7', false, 'FWS/addVisited'],
  [3, 1, '7', false, 'YWY/visited/add'],
  [3, 2, '7', false, detail],
  [4, '1', '7', false, 'YWY/visited/add'],
  [4, 1, '8', false, detail],
  // Oil visits are never an employee's own.
  [4, 1, '9', true, detail],
  [5, 1, '9', true, 'FWS/bigCustomer'],
  [5, 2, '9', true, 'FWS/bigCustomerDetail'],
])('%# a visit of kind %s, state %s, by %s', (visitType, visitStatus, visitorId, isEmployee, path) => {
  logIn('FWS', isEmployee)
  const row = { visitType, visitStatus, visitorId, visitedUserId: '5', visitCustomerName: '车&电=100%', label: 2 }
  const target = resolveTarget(pageOf(row) ?? '')
  expect(target?.path).toBe(`customerVisit/pages/${path}`)
  expect(target?.query).toMatchObject({
    label: '2',
    [visitType === 3 || visitType === 4 ? 'userType' : 'visitType']: String(visitType),
  })
  expect(JSON.parse(target!.query.info)).toMatchObject({ user_id: '5', user_record_name: '车&电=100%', visitorId })
})

test('a visit of a kind that is not known opens nothing', () => {
  logIn('FWS')
  expect(pageOf({ visitType: '', visitStatus: 1, visitorId: '7', visitedUserId: '5' })).toBeUndefined()
})

test.each([
  ['2024-05-20', 1, '2024-05-13', '2024-05-20'],
  ['2024-05-20', 2, '2024-05-1', '2024-05-31'],
  ['2024-05-20', 3, '2024-02-1', '2024-05-31'],
  ['2024-01-03', 1, '2023-12-27', '2024-01-03'],
  ['2024-01-15', 3, '2023-10-1', '2024-01-31'],
] as const)('on %s, period %s', (today, period, first, last) => {
  vi.useFakeTimers({ now: new Date(`${today}T23:30:00`) })
  expect(periodBounds(period)).toEqual({ startTime: `${first} 00:00:00`, endTime: `${last} 23:59:59` })
})

test('all visits have empty bounds', () => expect(periodBounds(4)).toEqual({ startTime: '', endTime: '' }))

test("a manager's cities have the ids that stand at the place of their names", () => {
  Object.assign(logIn('YWJL'), { customerCityName: '武汉市,,宜昌市', customerCityIds: '420100,420200,420500' })
  expect(managedCities()).toEqual([
    { id: '420100', name: '武汉市' },
    { id: '420500', name: '宜昌市' },
  ])
})

test('markers keep the numbers of their rows, and only those in view are drawn', () => {
  const at = (lat: number, lng: number) => ({ user_id: 1, user_type: 'ZDS', user_lat: lat, user_lng: String(lng) })
  const rows = [at(30.6, 114.31), { user_id: 2, user_lat: '', user_lng: '' }, at(30.6, 114.31), at(31.6, 114.31)]
  const crowd = Array.from({ length: 9999 }, () => at(30.61, 114.32))
  const area = { south: 30.5, north: 30.7, west: 114.2, east: 114.4 }
  expect(markersIn(area, pinsOf(rows))).toMatchObject([
    { name: '1终端商', label: '1终端商' },
    { name: '3终端商', label: undefined },
  ])
  expect(markersIn(area, pinsOf(crowd)).length).toBeLessThan(500)
})
