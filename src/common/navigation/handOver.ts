import { shallowReactive } from 'vue'
import { tabStorage } from '@/platform/storage'

/** A value that stays until it is replaced or cleared. Reading it is reactive; replace it, don't change it in place. */
export interface HandOver<Value> {
  get(): Value | undefined
  set(value: Value | undefined): void
  clear(): void
}

/** A value that its reader takes, such as a picker's choice: nobody finds it a second time. */
export interface TakenHandOver<Value> extends Omit<HandOver<Value>, 'get'> {
  take(): Value | undefined
}

interface Options {
  /** It outlives a reload, for a page that has no query to fall back on. It must then be plain JSON. */
  kept?: boolean
}

const storedKey = 'handOver'
const values = shallowReactive(new Map<string, unknown>())
/** The names that are declared so far, and whether each is kept. */
const declared = new Map<string, boolean>()
// An edited file declares its names again.
import.meta.hot?.on('vite:beforeUpdate', () => declared.clear())

/** A name whose file has not been loaded since the reload stays stored. */
function store() {
  tabStorage.set(storedKey, Object.fromEntries([...values].filter(([name]) => declared.get(name) !== false)))
}

/**
 * Declares something that one page hands to another where a query won't do. The subject that owns it declares it once,
 * in a `.ts` file; every value ends with the session.
 *
 *   export const pickedShop = defineHandOver<PickedShop>('zdsInfo', { kept: true })
 */
export function defineHandOver<Value>(name: string, options: Options & { taken: true }): TakenHandOver<Value>
export function defineHandOver<Value>(name: string, options?: Options): HandOver<Value>
export function defineHandOver<Value>(name: string, { kept = false }: Options = {}) {
  if (declared.has(name)) throw new Error(`the hand-over "${name}" is declared twice`)
  declared.set(name, kept)
  if (!kept && values.has(name)) store()

  const get = () => values.get(name) as Value | undefined
  function set(value: Value | undefined) {
    if (value === undefined) values.delete(name)
    else values.set(name, value)
    if (kept) store()
  }
  function take() {
    const value = get()
    set(undefined)
    return value
  }
  return { get, set, take, clear: () => set(undefined) }
}

export const storedHandOvers = () => tabStorage.getRecord<Record<string, unknown>>(storedKey) ?? {}

/** After a reload. */
export function restoreHandOvers(stored = storedHandOvers()) {
  for (const [name, value] of Object.entries(stored)) values.set(name, value)
  store()
}

export function clearHandOvers() {
  values.clear()
  tabStorage.remove(storedKey)
}
