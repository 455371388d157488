import type { Navigation } from '@/app/page'
import { defineHandOver } from '../navigation/handOver'

/** What the next page with a `WebHost` shows. */
export const webAddress = defineHandOver<string>('weburl', { kept: true })

/** Opens a web page, most often one of a backend's own, inside the app. */
export function openWebPage({ openPage }: Navigation, address: string) {
  webAddress.set(address)
  openPage('/cloud/pages/psH5/psd')
}

/** What a page hands back to the web page that opened it: a scanned code, a photo's id, or that it should reload. */
export const handBack = {
  scanCode: defineHandOver<string>('scanCode', { taken: true }),
  imgId: defineHandOver<string>('imgId', { taken: true }),
  reload: defineHandOver<boolean>('reload', { taken: true }),
}

/**
 * The first of these, as the fragment that the web page reads.
 *
 * @param reloadMark the order cloud's pages want the time
 */
export function takeHandBack(reloadMark = Math.floor(Date.now() / 1000) * 1000) {
  for (const name of ['scanCode', 'imgId'] as const) {
    const value = handBack[name].take()
    if (value) return `#${name}=${value}`
  }
  return handBack.reload.take() ? `#reload=${reloadMark}` : ''
}
