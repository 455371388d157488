import { expect, onTestFinished, vi } from 'vitest'
import { closeTopLayer, layers } from '@/app/layers'
import { resolveTarget, type PageAddress } from '@/app/registry'
import { canGoBack, restartAt, stack, topPage } from '@/app/stack'
import { pressBack } from '@/app/wayOut'
import { blocked, clearUi, showToast, ui } from '@/app/ui'
import { firstPage } from '@/common/session/home'
import { startPractice } from '../../practice'
import { openApp } from '../app'
import { checkErrors } from '../errors'
import { watchTraffic } from '../traffic'
import { blank, emptyNotices, problemNotices, strayWords } from '../weather/screen'

/** Something that a tap opens. */
export interface Door {
  name: string
  tap(): unknown
  /** The page behind it, one of several, or what else there is: "a dialog", "a call", "nothing". */
  opens: string | string[]
  /** What the app says on the way, where it says something. */
  says?: string
}

/** Longer than the pauses that lie before some pages. */
const longestPause = 3000

export const pathOf = (address: string) => resolveTarget(address)?.path ?? address

const isDialog = () =>
  layers.length > 0 ||
  [...document.querySelectorAll('[role=dialog], [role=alertdialog]')].some(dialog => dialog.checkVisibility())

/** Closes what lies above the page. A reminder may come again at once. */
async function closeLayers() {
  for (let tries = 0; tries < 5 && closeTopLayer(); tries++) await vi.advanceTimersByTimeAsync(0)
}

/**
 * Opens the app once for many doors, on a clock that passes pauses at once. `go` takes each door there and back, and
 * notes what is wrong; `finish` tells it all.
 */
export async function openDoors(account: string | undefined, address: string, practice = startPractice()) {
  const { quiet, stop } = watchTraffic(practice)
  const faults: string[] = []
  let called = false
  let skipped = 0
  const now = performance.now.bind(performance)
  const spies = [
    // Two taps within a second count as one.
    vi.spyOn(performance, 'now').mockImplementation(() => now() + skipped),
    vi.spyOn(HTMLAnchorElement.prototype, 'click').mockImplementation(function (this: HTMLAnchorElement) {
      called = this.protocol === 'tel:'
    }),
  ]
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  onTestFinished(() => {
    stop()
    for (const spy of spies) spy.mockRestore()
    vi.useRealTimers()
  })
  await openApp(address, account, practice, undefined, { guideFlagMenu: 'true' })
  await quiet()

  const endOf = (opener = topPage()) => {
    if (called) return 'a call'
    if (topPage() !== opener) return topPage()?.path
    return isDialog() ? 'a dialog' : 'nothing'
  }

  async function arrive(opener = topPage()) {
    for (let passed = 0; passed <= longestPause; passed += 500) {
      await quiet()
      if (endOf(opener) !== 'nothing' || ui.toast) return
      await vi.advanceTimersByTimeAsync(500)
    }
  }

  /** Tells what stands wrong on the screen behind a door. */
  function lookAround({ opens, says = '' }: Door, end = '') {
    const wanted = [opens].flat().map(pathOf)
    const found = wanted.includes(end) ? [] : [`opens ${end} instead of ${wanted.join(' or ')}`]
    if (end.includes('/')) found.push(...problemNotices(), ...emptyNotices(), ...blank(), ...strayWords())
    if ((ui.toast?.text ?? '') !== says) found.push(`says "${ui.toast?.text ?? ''}"`)
    if (blocked.value) found.push('keeps an overlay')
    return found
  }

  /** The user's way back: to the opener, or where that is closed to the role's first page. */
  async function comeBack(opener = topPage()) {
    await closeLayers()
    if (topPage() === opener) return []
    const closed = !stack.includes(opener!)
    const path = closed && !canGoBack(topPage()!) ? topPage()!.path : closed ? pathOf(firstPage()) : opener!.path
    pressBack()
    return topPage()?.path === path ? [] : [`leads back to ${topPage()?.path} instead of ${path}`]
  }

  async function go(door: Door) {
    const opener = topPage()!
    const found: string[] = []
    const note = (error: unknown) => void found.push(error instanceof Error ? error.message : String(error))
    called = false
    skipped += 1000
    try {
      await door.tap()
      await arrive(opener)
      found.push(...lookAround(door, endOf(opener)))
      showToast('')
      clearUi()
      found.push(...(await comeBack(opener)))
      if (topPage() !== opener) restartAt(address as PageAddress)
      await quiet()
    } catch (error) {
      note(error)
    }
    await checkErrors().catch(note)
    faults.push(...found.map(fault => `${door.name}: ${fault}`))
    return !found.length
  }

  /** Begins again on another page. */
  async function show(page: PageAddress) {
    address = page
    restartAt(page)
    await quiet()
    await closeLayers()
  }

  function finish() {
    if (faults.length) expect.fail(faults.join('\n'))
  }

  return { practice, quiet, go, show, finish }
}
