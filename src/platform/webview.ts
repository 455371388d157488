/** What a shown web page may ask of the app. */
export interface PageMessage {
  action?: string
  url?: string
}

export const isWebAddress = (address: string) => /^https?:\/\//i.test(address)

export const isSameOrigin = (address: string) => new URL(address).origin === location.origin

/** Whether any answer comes from there, whatever it says. */
export const isReachable = (address: string) =>
  fetch(address, { method: 'HEAD', mode: 'no-cors' }).then(
    () => true,
    () => false,
  )

/**
 * Drives the frame of a web-page host. Messages count only from the page that the frame shows and the origin it was
 * given; a page may post one or a list.
 */
export function openWebView(frame: HTMLIFrameElement, onMessages: (messages: PageMessage[]) => void) {
  let asked = ''

  function receive({ source, origin, data }: MessageEvent) {
    if (!asked || source !== frame.contentWindow || origin !== new URL(asked).origin) return
    onMessages([data].flat().filter(message => message && typeof message === 'object'))
  }
  window.addEventListener('message', receive)

  return {
    /** Shows an address in place of the former one, without a step in the history. False when it is no web address. */
    show(address: string) {
      if (!isWebAddress(address)) return false
      asked = address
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
