import { expect, test, vi } from 'vitest'
import { globalData } from '@/app/globalData'
import { goBack, openPage, stack, topPage } from '@/app/stack'
import { addresses } from '@/common/backend'
import { openApp } from '../app'

const host = 'cloud/pages/psH5/psd'
const frames = () => [...document.querySelectorAll('iframe')].map(({ contentWindow }) => contentWindow!)
const shows = (at: number, address: RegExp) =>
  vi.waitFor(() => expect(frames()[at]?.location.href).toMatch(address), 3000)
/** The shown page speaks to the app. */
const say = (at: number, message: unknown) =>
  frames()[at].setTimeout(`parent.postMessage(${JSON.stringify(message)}, '*')`, 0)

test('a host keeps its page while another one lies above, hands back, and obeys only the page on the screen', async () => {
  await openApp('/cloud/pages/deliver/deliveryItem', 'provider')
  openPage('/' + host, { url: 'app/vlmprivacy.html?one' })
  await shows(0, /one$/)
  globalData.cloudurl = addresses.serverUrl + 'app/vlmprivacy.html?two'
  openPage('/' + host)
  await shows(1, /two$/)

  say(0, { action: 'back' })
  await new Promise(resolve => setTimeout(resolve, 200))
  expect(stack).toHaveLength(3)
  globalData.reload = true
  say(1, [{ action: 'back' }])
  await vi.waitFor(() => expect(stack).toHaveLength(2))
  await shows(0, /one#reload=\d+000$/)
  expect(globalData.reload).toBeNull()

  say(0, [{ action: 'navigate', url: '/cloud/pages/deliver/myHome' }])
  await vi.waitFor(() => expect(topPage()?.path).toBe('cloud/pages/deliver/myHome'))
  goBack()
  await shows(0, /one#reload=\d+000$/)
})
