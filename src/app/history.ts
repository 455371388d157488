import { closeTopLayer } from './layers'
import { findPage, resolveTarget, type Target } from './registry'
import { addressOf, goBack, onStackChange, openPage, stack, topPage } from './stack'
import { blocked } from './ui'

/**
 * Lets the browser's history follow the page stack: one step for each open page, the address naming the page on top.
 *
 * Below the first page lies one step more, so that "back" on it reaches the app instead of leaving it; only the entry
 * page stands on the lowest step. Moving in the history answers late, so the steps are not counted along with the
 * stack: after every change the history is brought into line with it, one move at a time.
 *
 * @param openAddress what to do with an address that the user typed or followed while the app runs
 */
export function followHistory(
  openAddress: (target: Target) => void = ({ path, query }) => void openPage('/' + path, query),
) {
  const here = () => (history.state as { step?: number } | null)?.step
  const setStep = (step: number, address = '') => history.replaceState({ step }, '', address || undefined)

  // After a reload the browser still stands on the step it stood on; the pages below are gone.
  const bottom = here() || 1
  if (here() === undefined) setStep(0)
  const quits = (page = stack[0]) => Boolean(page && findPage(page.path)?.meta.isQuit)
  const wanted = () => bottom + stack.length - (quits() ? 2 : 1)

  /** The step on which the browser was last seen. */
  let seen = here()!
  let arrived: (() => void) | undefined
  let busy = false

  function move(by: number) {
    return new Promise<void>(resolve => {
      arrived = () => {
        clearTimeout(timer)
        arrived = undefined
        resolve()
      }
      // Nothing is heard of steps that a web page in a frame has left, nor where there is nowhere to go.
      const timer = setTimeout(() => arrived?.(), 300)
      history.go(by)
    })
  }

  async function align() {
    if (busy) return
    busy = true
    for (let tries = 0; stack.length && tries < 50; tries++) {
      const step = here() ?? 0
      const next = step + 1
      if (step > wanted()) await move(wanted() - step)
      else if (step < wanted())
        history.pushState({ step: next }, '', addressOf(stack.at(next - wanted() - 1) ?? topPage()!))
      else {
        const address = addressOf(topPage()!)
        if (location.hash !== address) setStep(step, address)
        break
      }
    }
    seen = here() ?? 0
    busy = false
  }

  /** The user went back: gives false when that leaves the app. */
  function back(steps: number) {
    return blocked.value || closeTopLayer() || goBack(steps) || !quits(topPage())
  }

  async function moved() {
    if (arrived) return arrived()
    const step = here()
    if (step !== undefined && step < seen) {
      busy = true
      const stays = back(seen - step)
      // What the user could not close keeps its step: forward to it, since a new one would not hold the back key.
      if (stays && step < wanted()) await move(wanted() - step)
      busy = false
      seen = here() ?? 0
      if (!stays) return history.back()
    } else if (step !== seen) {
      const target = resolveTarget(location.hash.slice(1))
      if (step === undefined) setStep(seen + 1)
      if (target) openAddress(target)
    }
    void align()
  }

  const release = onStackChange(() => void align())
  const onPopState = () => void moved()
  window.addEventListener('popstate', onPopState)
  void align()
  return () => {
    release()
    window.removeEventListener('popstate', onPopState)
  }
}
