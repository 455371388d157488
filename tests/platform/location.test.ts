import { afterEach, expect, test, vi } from 'vitest'
import { http } from '@/platform/http'
import { getPosition, point, toGcj02, toWgs84 } from '@/platform/location'
import { startPractice } from '../../practice'

const send = http.send
afterEach(() => {
  vi.unstubAllGlobals()
  http.send = send
})

/** A phone whose browser answers each question with the next of these: a position, or the number of an error. */
function phone(answers: ([latitude: number, longitude: number] | number)[], permission = 'prompt') {
  const asked: PositionOptions[] = []
  vi.stubGlobal('isSecureContext', true)
  vi.stubGlobal('navigator', {
    permissions: { query: async () => ({ state: permission }) },
    geolocation: {
      getCurrentPosition(
        found: (position: unknown) => void,
        failed: (error: unknown) => void,
        options: PositionOptions,
      ) {
        const answer = answers[asked.push(options) - 1]
        if (typeof answer === 'number') failed({ code: answer })
        else found({ coords: { latitude: answer[0], longitude: answer[1] } })
      },
    },
  })
  return asked
}

test('satellites’ coordinates move to the map service’s inside China only', () => {
  const moved = toGcj02(point(39.915, 116.404, 'wgs84'))
  expect(moved.latitude).toBeCloseTo(39.91640428, 6)
  expect(moved.longitude).toBeCloseTo(116.4102445, 6)
  const back = toWgs84(moved)
  expect(back.latitude).toBeCloseTo(39.915, 4)
  expect(back.longitude).toBeCloseTo(116.404, 4)
  expect(toGcj02(point(48.85, 2.35, 'wgs84'))).toEqual(point(48.85, 2.35))
})

test('under a roof the rough position serves', async () => {
  const asked = phone([3, [30.5, 114.3]])
  expect(await getPosition('wgs84')).toEqual(point(30.5, 114.3, 'wgs84'))
  expect(asked.map(({ enableHighAccuracy }) => enableHighAccuracy)).toEqual([true, undefined])
})

test.each([
  ['the user refuses', [1], 'denied', 'denied'],
  ['the phone keeps its position from the browser', [1], 'granted', 'off'],
  ['the phone’s location service is off', [2, 2], 'granted', 'off'],
  ['no position comes in time', [3, 3], 'granted', 'failed'],
])('%s', async (_, answers, permission, kind) => {
  http.send = async () => Promise.reject(new Error('no practice backend'))
  phone(answers, permission)
  await expect(getPosition()).rejects.toMatchObject({ name: 'LocationError', kind })
})

test('the practice backend knows where a machine is that doesn’t, but nothing of a user who refuses', async () => {
  http.send = startPractice().send
  phone([2, 2])
  const { latitude, longitude } = await getPosition()
  expect(latitude).toBeCloseTo(30.59276, 4)
  expect(longitude).toBeCloseTo(114.30525, 4)
  phone([1])
  await expect(getPosition()).rejects.toMatchObject({ kind: 'denied' })
})
