import { expect, onTestFinished, test } from 'vitest'
import { cdp, page } from 'vitest/browser'
import { openPage } from '@/app/stack'
import { showToast } from '@/app/ui'
import { openApp, says } from '../app'

const useMedia = async (media: string) => void (await cdp().send('Emulation.setEmulatedMedia', { media }))

test.each([
  ['an agreement', '/cloud/pages/deliver/agreementFWS', /^泄露客户信息，或有其他严重损害/],
  ['a list of statements', '/partner/pages/youdian/yd/billList', '没有更多了'],
] as const)('%s is printed to its end, without what lies above or beneath it', async (_, path, lastLine) => {
  await openApp('/home/pages/newHome', 'provider')
  openPage(path)
  const last = page.getByText(lastLine)
  await says(lastLine)
  showToast('加载中')

  await useMedia('print')
  onTestFinished(() => useMedia(''))
  const paper = document.documentElement
  const { top, bottom } = last.element().getBoundingClientRect()
  expect(bottom).toBeGreaterThan(innerHeight)
  expect(paper.scrollHeight - bottom).toBeLessThan(100)

  // What scrolls or lies above would keep it from being seen there.
  scrollTo(0, paper.scrollHeight)
  const line = last.element().getBoundingClientRect()
  expect(line.top).toBeLessThan(top)
  expect(document.elementFromPoint(line.left + 5, line.top + 5)).toBe(last.element())
})
