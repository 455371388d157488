import { NetworkError } from './http'

/** Fails with a `NetworkError` when no file came; the page that comes with an HTTP error is none. */
async function load(address: string, timeout = 60000): Promise<Blob> {
  const stop = new AbortController()
  const timer = setTimeout(() => stop.abort(), timeout)
  try {
    const reply = await fetch(address, { signal: stop.signal })
    if (!reply.ok) throw new Error(`HTTP ${reply.status}`)
    return await reply.blob()
  } catch {
    throw new NetworkError(address)
  } finally {
    clearTimeout(timer)
  }
}

/** Hands a file to the browser, which keeps it among the phone's downloads and offers to open it. */
function save(file: Blob, name: string) {
  const link = document.createElement('a')
  link.href = URL.createObjectURL(file)
  link.download = name
  document.body.append(link)
  link.click()
  link.remove()
  // Some browsers read the file only after the user agreed to keep it.
  setTimeout(() => URL.revokeObjectURL(link.href), 60000)
}

/** An object URL under which a file on the phone can be shown. It holds the file's memory until it is released. */
export const localAddress = (file: Blob) => URL.createObjectURL(file)
export const releaseAddress = (address: string) => URL.revokeObjectURL(address)

/** Files from the network and onto the phone; tests put their own here. */
export const files = { load, save }
