import { afterAll, afterEach } from 'vitest'

/**
 * Fails the test during which something went wrong unannounced: a `console.error` (an endpoint that nothing answers,
 * a tap whose handler threw), a Vue warning, an exception or a rejection that nobody caught.
 */

const seen: string[] = []
const announced: (string | RegExp)[] = []

// Taken now, since a test may fake the clock.
const realTimeout = globalThis.setTimeout

class Marker {
  constructor(readonly arrived: () => void) {}
}

const textOf = (value: unknown) =>
  value instanceof Error ? `${value}${(value.stack ?? '').replace(String(value), '')}` : String(value)
const note = (...parts: unknown[]) => void seen.push(parts.map(textOf).join(' '))
const fits = (text: string, pattern: string | RegExp) =>
  typeof pattern === 'string' ? text.includes(pattern) : text.search(pattern) >= 0

/** Announces an error that this test provokes. It may come several times; the test fails when it doesn't come. */
export const expectError = (pattern: string | RegExp) => void announced.push(pattern)

/** Throws what went wrong since the last call. It runs after every test. */
export async function checkErrors() {
  await new Promise(done => realTimeout(done))
  // Rejections are reported late, but in order: once this one has come, all have.
  await new Promise<void>(done => void Promise.reject(new Marker(done)))
  const errors = seen.splice(0)
  const patterns = announced.splice(0)
  const faults = [
    ...new Set(errors.filter(text => !patterns.some(pattern => fits(text, pattern))).map(text => `unexpected ${text}`)),
    ...patterns.filter(pattern => !errors.some(text => fits(text, pattern))).map(pattern => `no error ${pattern} came`),
  ]
  if (faults.length) throw new Error(faults.join('\n\n'))
}

function watchWindow() {
  const onError = (event: ErrorEvent) => {
    event.preventDefault()
    // The browser's remark that it measures again in the next frame.
    if (!event.message.startsWith('ResizeObserver loop')) note('exception:', event.error ?? event.message)
  }
  const onRejection = (event: PromiseRejectionEvent) => {
    event.preventDefault()
    noteRejection(event.reason)
  }
  addEventListener('error', onError)
  addEventListener('unhandledrejection', onRejection)
  return () => {
    removeEventListener('error', onError)
    removeEventListener('unhandledrejection', onRejection)
  }
}

/** Vitest leaves these two events to whoever listens, but repeats them on the console. */
const isEcho = () => ['error', 'unhandledrejection'].includes(globalThis.event?.type ?? '') && event?.target === window

/** Vite tells every page of a file that it can't compile. A test that needs that file fails on its import. */
const isBroadcast = (text: unknown) => String(text).startsWith('[vite] Internal Server Error')

function watchProcess() {
  const onException = (error: unknown) => note('exception:', error)
  process.on('uncaughtException', onException).on('unhandledRejection', noteRejection)
  return () => void process.off('uncaughtException', onException).off('unhandledRejection', noteRejection)
}

function noteRejection(reason: unknown) {
  if (reason instanceof Marker) return reason.arrived()
  // A lost request that nobody catches ends quietly in the app too.
  if (!(reason instanceof Error && reason.name === 'NetworkError')) note('rejection:', reason)
}

export function failOnErrors() {
  const { error, warn } = console
  console.error = (...parts) => void (isEcho() || isBroadcast(parts[0]) || note('console.error:', ...parts))
  console.warn = (...parts) =>
    // Vue adds the components' props as objects; its texts say enough.
    String(parts[0]).startsWith('[Vue warn]') ? note(...parts.filter(part => typeof part === 'string')) : warn(...parts)
  const stop = 'document' in globalThis ? watchWindow() : watchProcess()

  afterEach(checkErrors)
  afterAll(async () => {
    try {
      await checkErrors()
    } finally {
      stop()
      Object.assign(console, { error, warn })
    }
  })
}
