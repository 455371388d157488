import { vi } from 'vitest'
import { topPage } from '@/app/stack'
import type { Practice } from '../practice/practice'
import { problemNotices } from './weather/screen'

/** Real time for a page's files to come from a busy machine. */
export const patience = 30000

/** Watches what the app asks a practice backend, so that a test with a faked clock knows when a page has come to rest. */
export function watchTraffic(practice: Practice) {
  const traffic = { begun: 0, underWay: 0 }
  const { send } = practice

  function begin() {
    traffic.begun++
    traffic.underWay++
    return () => void traffic.underWay--
  }
  practice.send = request => send(request).finally(begin())

  // Downloads pass by the practice backend of the test.
  const { fetch } = globalThis
  const download = vi.spyOn(globalThis, 'fetch').mockImplementation((...asked) => fetch(...asked).finally(begin()))

  // Many pages ask only when they know where the phone is.
  const position = vi
    .spyOn(navigator.geolocation, 'getCurrentPosition')
    .mockImplementation((found, failed, options) => {
      const end = begin()
      Geolocation.prototype.getCurrentPosition.call(
        navigator.geolocation,
        place => (end(), found(place)),
        error => (end(), failed?.(error)),
        options,
      )
    })

  /** Waits until the page stands and a whole frame has passed in which nothing was asked. */
  async function quiet() {
    const limit = Date.now() + patience
    const first = traffic.begun
    const isIdle = () => !traffic.underWay && (topPage()?.ready || problemNotices().length)
    for (let calm = 0; calm < 2;) {
      const { begun } = traffic
      const wasIdle = isIdle()
      await vi.dynamicImportSettled()
      await vi.advanceTimersByTimeAsync(0)
      await new Promise(requestAnimationFrame)
      calm = wasIdle && isIdle() && begun === traffic.begun ? calm + 1 : 0
      if (traffic.begun - first > 500) throw new Error('never stops asking')
      if (Date.now() > limit) throw new Error('never comes to rest')
    }
  }

  return { quiet, stop: () => (download.mockRestore(), position.mockRestore()) }
}
