import { settings } from '@/app/settings'

/** What a shown web page may ask of the app. */
export interface PageMessage {
  action?: string
  url?: string
}

export const isWebAddress = (address: string) => /^https?:\/\//i.test(address)

export const isSameOrigin = (address: string) => new URL(address).origin === location.origin

/** Whether an address lies in a folder once the browser has resolved its "..". */
export function isBelow(folder: string, address: string) {
  try {
    return new URL(address).href.startsWith(folder)
  } catch {
    return false
  }
}

/** Whether any answer comes from there, whatever it says. */
export const isReachable = (address: string) =>
  fetch(address, { method: 'HEAD', mode: 'no-cors' }).then(
    () => true,
    () => false,
  )

const { orderBase, recycleBase, saleBase, sfaBase, afterSaleBase, formBase } = settings
const ownOrigins = [orderBase, recycleBase, saleBase, sfaBase, afterSaleBase, formBase].map(
  base => new URL(base).origin,
)

/** All that web pages use, but no way to put themselves in the place of the whole app. */
const sandbox =
  'allow-scripts allow-same-origin allow-forms allow-modals allow-downloads allow-popups allow-popups-to-escape-sandbox'

/**
 * Drives the frame of a web-page host. Messages count only from the page that the frame shows; a page may post one or a
 * list. Any may ask to go back, but only the app's own and the backends' say where to go on.
 */
export function openWebView(frame: HTMLIFrameElement, onMessages: (messages: PageMessage[]) => void) {
  let asked = ''

  function receive({ source, origin, data }: MessageEvent) {
    if (!asked || source !== frame.contentWindow) return
    const leads = origin === location.origin || ownOrigins.includes(origin)
    const messages: PageMessage[] = [data].flat().filter(message => message && typeof message === 'object')
    onMessages(messages.filter(({ action }) => leads || action !== 'navigate'))
  }
  window.addEventListener('message', receive)

  return {
    /** Shows an address in place of the former one, without a step in the history. False when it is no web address. */
    show(address: string) {
      if (!isWebAddress(address)) return false
      asked = address
      if (isSameOrigin(address)) frame.removeAttribute('sandbox')
      else frame.setAttribute('sandbox', sandbox)
      frame.contentWindow?.location.replace(address)
      return true
    },
    /** The address in the frame; for a page of another origin the last one it was given. */
    address() {
      try {
        const { href } = frame.contentWindow!.location
        return isWebAddress(href) ? href : asked
      } catch {
        return asked
      }
    },
    stop: () => window.removeEventListener('message', receive),
  }
}
