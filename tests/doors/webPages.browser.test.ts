import { expect, test, vi } from 'vitest'
import { withQuery, writeQuery } from '@/app/registry'
import { leadsTo } from '../../practice/webPage'
import { openDoors } from './doors'

const host = '/cloud/pages/psH5/psd'
const frame = () => document.querySelector<HTMLIFrameElement>('.page.top iframe')?.contentDocument

test.each(Object.keys(leadsTo))('what %s asks its host for', async endpoint => {
  const query = { dId: '700101' }
  const [, page] = leadsTo[endpoint](query)
  const url = `${endpoint.replace(/^order /, '')}?${writeQuery(query)}`
  const doors = await openDoors('provider', withQuery(host, { url }))
  const button = await vi.waitFor(() => {
    const found = frame()?.querySelector<HTMLButtonElement>('#inApp button')
    expect(found).toBeTruthy()
    return found!
  }, 20000)
  await doors.go({ name: endpoint, tap: () => button.click(), opens: page })
  // The web page is still where the user left it.
  expect(frame()?.contains(button)).toBe(true)
  doors.finish()
})
