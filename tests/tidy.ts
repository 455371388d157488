import { afterAll, vi } from 'vitest'
import { emptySession } from '@/common/session/current'
import { http } from '@/platform/http'

/** Test files share the app's modules, so each one leaves them as it found them. */
const { send } = http
afterAll(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
  vi.unstubAllGlobals()
  vi.unstubAllEnvs()
  http.send = send
  emptySession()
})
