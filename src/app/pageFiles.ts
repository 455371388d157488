import type { Component } from 'vue'
import { isAsking } from '@/platform/http'
import { hasRoomToSpare } from '@/platform/network'
import { findLazyPage } from './lazyPages'
import { resolveTarget } from './registry'
import { topPage } from './stack'

/** What a first start opens comes with the app itself. */
const first = import.meta.glob<Component>(
  ['/src/pages/login/{index,login}.vue', '/src/components/myShowToast/myShowToast.vue'],
  { eager: true, import: 'default' },
)

/** Gives a page's component. */
export async function loadPage(path: string): Promise<Component> {
  const file = `/src/${path}.vue`
  // A file that came empty has none.
  const page = first[file] ?? (await (await findLazyPage(file))?.())
  if (!page) throw new Error(`There is no page file ${file}`)
  return page
}

/** Ends once the page on the screen stands, has its answers and leaves the phone time. */
async function rest() {
  do await new Promise<unknown>(done => window.requestIdleCallback?.(done) ?? setTimeout(done, 200))
  while (isAsking() || !topPage()?.ready)
}

let ahead = Promise.resolve()
let lost = false

/** Whether a file that was fetched ahead got lost. Older browsers remember that until the app starts anew. */
export const hasLostFile = () => lost

/** Fetches the files of a page that the next tap may open, one page after the other, and gives up when one gets lost. */
export function fetchAhead(address: string) {
  const path = resolveTarget(address)?.path
  // A development server would have to compile them first.
  if (!path || !import.meta.env.PROD) return
  ahead = ahead.then(rest).then(async () => {
    if (lost || !hasRoomToSpare()) return
    await loadPage(path).catch(() => (lost = true))
  })
}
