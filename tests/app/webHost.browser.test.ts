import { settings } from '@/app/settings'
import { expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { goBack, openPage, stack, topPage } from '@/app/stack'
import { webAddress, handBack } from '@/common/requests/webPage'
import { openWebView } from '@/platform/webview'
import { openApp } from '../app'

const host = '/cloud/pages/psH5/psd'
const frames = () => [...document.querySelectorAll('iframe')].map(({ contentWindow }) => contentWindow!)
const shows = (at: number, address: RegExp) =>
  vi.waitFor(() => expect(frames()[at]?.location.href).toMatch(address), 10000)
/** The shown page speaks to the app. */
const say = (at: number, message: unknown) =>
  frames()[at].setTimeout(`parent.postMessage(${JSON.stringify(message)}, '*')`, 0)

test('a host keeps its page while another one lies above, hands back, and obeys only the page on the screen', async () => {
  await openApp('/cloud/pages/deliver/deliveryItem', 'provider')
  openPage(host, { url: 'app/vlmprivacy.html?one' })
  await shows(0, /one$/)
  webAddress.set(settings.orderBase + 'app/vlmprivacy.html?two')
  openPage(host)
  await shows(1, /two$/)

  say(0, { action: 'back' })
  await new Promise(resolve => setTimeout(resolve, 200))
  expect(stack).toHaveLength(3)
  handBack.reload.set(true)
  // The host slides out while its page says it once more.
  const motion = vi.spyOn(window, 'matchMedia').mockReturnValue({ matches: false } as MediaQueryList)
  say(1, [{ action: 'back' }])
  say(1, [{ action: 'back' }])
  await vi.waitFor(() => expect(stack).toHaveLength(2))
  await new Promise(resolve => setTimeout(resolve, 100))
  expect(stack).toHaveLength(2)
  motion.mockRestore()
  await shows(0, /one#reload=\d+000$/)
  expect(handBack.reload.take()).toBeUndefined()

  say(0, [{ action: 'navigate', url: '/cloud/pages/deliver/myHome' }])
  await vi.waitFor(() => expect(topPage()?.path).toBe('cloud/pages/deliver/myHome'))
  goBack()
  await shows(0, /one#reload=\d+000$/)

  say(0, { action: 'back' })
  say(0, { action: 'navigate', url: '../deliver/myHome' })
  await vi.waitFor(() => expect(stack.map(({ path }) => path.split('/').pop())).toEqual(['deliveryItem', 'myHome']))
})

test('a link to the host shows pages of the order server alone', async () => {
  await openApp('/cloud/pages/deliver/deliveryItem', 'provider')
  openPage(host, { url: 'app/../../battery/upload/a.html' })
  expect(topPage()?.path).toBe(host.slice(1))
  await vi.waitFor(() => expect(topPage()?.path).toBe('cloud/pages/deliver/deliveryItem'))
  expect(frames()).toEqual([])
})

test('a lost page leaves a way to try again and a way out', async () => {
  await openApp('/cloud/pages/deliver/deliveryItem', 'provider')
  openPage(host, { url: 'app/vlmprivacy.html' })
  await shows(0, /vlmprivacy/)
  const reachable = vi.spyOn(window, 'fetch').mockRejectedValue(new TypeError('Failed to fetch'))
  // What the browser shows of a lost page can't be read.
  frames()[0].location.replace('data:text/html,lost')
  await page.getByRole('button', { name: '重试' }).click()
  await shows(0, /vlmprivacy/)
  await expect.element(page.getByText('网络异常')).not.toBeInTheDocument()

  frames()[0].location.replace('data:text/html,lost')
  await page.getByRole('button', { name: '返回' }).click()
  expect(topPage()?.path).toBe('cloud/pages/deliver/deliveryItem')
  reachable.mockRestore()
})

const jobs = 'cloud/pages/deliver/myHome'

test.each([
  ['outside', 'navigate', '/' + jobs, 'cloud/pages/psH5/psd'],
  ['outside', 'back', '', 'cloud/pages/deliver/deliveryItem'],
  ['a backend', 'navigate', '/' + jobs, jobs],
  ['a backend', 'navigate', '/sfa/pages/login/kong?mobile=13800000011', 'cloud/pages/psH5/psd'],
])('a web page from %s that says %s %s leads to %s', async (from, action, url, leadsTo) => {
  await openApp('/cloud/pages/deliver/deliveryItem', 'provider')
  openPage(host, { url: 'app/vlmprivacy.html' })
  await shows(0, /vlmprivacy/)
  const [source, origin] = [frames()[0], from === 'outside' ? 'https://outside.test' : location.origin]
  dispatchEvent(new MessageEvent('message', { source, origin, data: { action, url } }))
  await new Promise(resolve => setTimeout(resolve, 200))
  expect(topPage()?.path).toBe(leadsTo)
})

test('a page of another house can’t take the place of the whole app', () => {
  const frame = document.createElement('iframe')
  document.body.append(frame)
  const view = openWebView(frame, () => {})
  view.show(location.origin.replace('//', '//outside.') + '/order/app/vlmprivacy.html')
  expect(frame.sandbox).toContain('allow-scripts')
  view.show(settings.orderBase + 'app/vlmprivacy.html')
  expect(frame.hasAttribute('sandbox')).toBe(false)
  view.stop()
  frame.remove()
})
