/**
 * The phone's key-value storage: a text stands there as it is, a record as JSON.
 * A browser that refuses storage (private windows) keeps the values as long as the app runs.
 */
const memory = new Map<string, string>()

function area(kind: 'localStorage' | 'sessionStorage') {
  const read = (key: string) => {
    // What found no room in the storage is newer than what still stands there.
    const kept = memory.get(kind + key)
    if (kept !== undefined) return kept
    try {
      return globalThis[kind].getItem(key)
    } catch {
      return null
    }
  }
  return {
    getText: (key: string) => read(key) ?? '',
    /** Gives nothing when the value is missing or no longer readable. */
    getRecord<Value>(key: string): Value | undefined {
      try {
        return JSON.parse(read(key) ?? '') ?? undefined
      } catch {
        return undefined
      }
    },
    set(key: string, value: unknown) {
      const text = typeof value === 'string' ? value : (JSON.stringify(value) ?? '')
      try {
        globalThis[kind].setItem(key, text)
        memory.delete(kind + key)
      } catch {
        memory.set(kind + key, text)
      }
    },
    remove(...keys: string[]) {
      for (const key of keys) {
        memory.delete(kind + key)
        try {
          globalThis[kind].removeItem(key)
        } catch {
          // Nothing was stored there either.
        }
      }
    },
  }
}

export const storage = area('localStorage')

/** Calls back when another tab may have changed the storage. One that slept looks when it wakes, before its pages show. */
export function onStoredElsewhere(look: () => void) {
  for (const event of ['storage', 'pageshow', 'visibilitychange']) window.addEventListener(event, look, true)
}

/** Kept as long as the tab lives, also over a reload. */
export const tabStorage = area('sessionStorage')
