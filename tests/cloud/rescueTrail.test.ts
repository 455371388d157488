import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { globalData } from '@/app/globalData'
import { emptySession } from '@/common/session/current'
import { http } from '@/platform/http'
import { LocationError, point, type Point } from '@/platform/location'
import { storage } from '@/platform/storage'
import { joinTrail, leaveTrail, startPositions, stopIdlePositions, postNow } from '@/cloud/rescues/trail'

const phone = vi.hoisted(() => ({
  watches: [] as { tell(at: Point): void; fail(error: LocationError): void }[],
}))
vi.mock(import('@/platform/location'), async original => ({
  ...(await original()),
  watchPosition(tell, fail) {
    const watch = { tell, fail: fail! }
    phone.watches.push(watch)
    return () => void (phone.watches = phone.watches.filter(other => other !== watch))
  },
}))

const posts: { dId: string; lat: number; lng: number }[] = []
const { send } = http

beforeEach(() => {
  vi.useFakeTimers({ now: new Date(2026, 4, 6) })
  posts.length = 0
  globalData.cloudAccount = { user_id: '7' }
  http.send = async ({ body }) => {
    const { dId, lat, lng } = JSON.parse(new URLSearchParams(body as string).get('d')!).biz
    posts.push({ dId, lat, lng })
    return { status: 200, text: '{"biz":{"returnCode":"1"}}', header: () => null }
  }
})
afterEach(() => {
  emptySession()
  storage.remove('user7', 'oldTime')
  http.send = send
  vi.useRealTimers()
})

const move = (latitude = 30.5) => phone.watches.forEach(({ tell }) => tell(point(latitude, 114.3)))
const wait = (time: number) => vi.advanceTimersByTime(time)

async function depart(...jobs: string[]) {
  for (const job of jobs) {
    const started = startPositions()
    move()
    expect(await started).toBe(true)
    joinTrail(job)
  }
}

test('one post for all jobs on the road, at most every 30 seconds', async () => {
  await depart('11', '12', '11')
  expect(storage.getText('user7')).toBe('11,12')
  expect(phone.watches).toHaveLength(1)
  posts.length = 0
  wait(30001)
  move()
  wait(30000)
  move()
  expect(posts).toEqual([{ dId: '11,12', lat: 30.5, lng: 114.3 }])
  wait(1)
  move()
  expect(posts).toHaveLength(2)
  // A position without a latitude is not posted, and still takes its turn.
  wait(30001)
  move(0)
  wait(20000)
  move()
  expect(posts).toHaveLength(2)
})

test('a cancelled job leaves the trail, the last one ends it', async () => {
  await depart('11', '12')
  leaveTrail('11')
  wait(30001)
  move()
  expect(posts.at(-1)?.dId).toBe('12')
  leaveTrail('12')
  expect(storage.getText('user7')).toBe('')
  expect(phone.watches).toEqual([])
})

test('after an arrival every position of the remaining jobs is posted, until the next departure', async () => {
  await depart('11', '12')
  leaveTrail('11', postNow)
  posts.length = 0
  move()
  move()
  expect(posts.map(({ dId }) => dId)).toEqual(['12', '12'])
  joinTrail('13')
  wait(30001)
  move()
  move()
  expect(posts.slice(2).map(({ dId }) => dId)).toEqual(['12,13'])
})

test('nothing is posted after a log-out; the list stays for the user’s return', async () => {
  await depart('11')
  emptySession()
  expect(phone.watches).toEqual([])
  expect(storage.getText('user7')).toBe('11')
})

test('a phone without positions is found out, and a departure that failed leaves nothing running', async () => {
  const started = startPositions()
  phone.watches[0].fail(new LocationError('off'))
  expect(await started).toBe(false)
  expect(phone.watches).toEqual([])

  const slow = startPositions()
  wait(5000)
  expect(await slow).toBe(true)
  stopIdlePositions()
  expect(phone.watches).toEqual([])

  await depart('11')
  stopIdlePositions()
  expect(phone.watches).toHaveLength(1)
})
