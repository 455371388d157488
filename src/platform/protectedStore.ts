/**
 * Keeps a small secret across starts, encrypted with a key that the browser never hands out. Where it has no such key
 * (plain http) or no database (some private windows), the secret lasts as long as the app runs.
 */

interface Sealed {
  key: CryptoKey
  iv: Uint8Array<ArrayBuffer>
  data: ArrayBuffer
}

const table = 'records'
const memory = new Map<string, string>()

function openDatabase() {
  return new Promise<IDBDatabase>((resolve, reject) => {
    const request = indexedDB.open('protected')
    // Some phones never answer.
    const timer = setTimeout(reject, 3000)
    request.onupgradeneeded = () => request.result.createObjectStore(table)
    request.onerror = () => reject(request.error)
    request.onsuccess = () => {
      clearTimeout(timer)
      resolve(request.result)
    }
  })
}

async function inDatabase<Result>(mode: IDBTransactionMode, ask: (records: IDBObjectStore) => IDBRequest<Result>) {
  const database = await openDatabase()
  return new Promise<Result>((resolve, reject) => {
    const transaction = database.transaction(table, mode)
    const request = ask(transaction.objectStore(table))
    transaction.oncomplete = () => resolve(request.result)
    transaction.onabort = () => reject(transaction.error)
  }).finally(() => database.close())
}

async function seal(text: string): Promise<Sealed> {
  const key = await crypto.subtle.generateKey({ name: 'AES-GCM', length: 256 }, false, ['encrypt', 'decrypt'])
  const iv = crypto.getRandomValues(new Uint8Array(12))
  return { key, iv, data: await crypto.subtle.encrypt({ name: 'AES-GCM', iv }, key, new TextEncoder().encode(text)) }
}

const unseal = async ({ key, iv, data }: Sealed) =>
  new TextDecoder().decode(await crypto.subtle.decrypt({ name: 'AES-GCM', iv }, key, data))

let queue: Promise<unknown> = Promise.resolve()

/** One step after the other, so that a removal never overtakes a write. A step that fails gives nothing. */
function inTurn<Result>(step: () => Promise<Result>) {
  const result = queue.then(step).catch(() => undefined)
  queue = result
  return result
}

const erase = (name: string) => inDatabase('readwrite', records => records.delete(name))

export const protectedStore = {
  /** Gives nothing when the record is missing or no longer readable. */
  get: <Value>(name: string) =>
    inTurn(async (): Promise<Value | undefined> => {
      if (memory.has(name)) return JSON.parse(memory.get(name)!)
      const sealed = await inDatabase<Sealed | undefined>('readonly', records => records.get(name))
      return sealed && JSON.parse(await unseal(sealed))
    }),

  set: (name: string, value: object) =>
    inTurn(async () => {
      const text = JSON.stringify(value)
      memory.set(name, text)
      // If the write fails, the former user's record must not come back at the next start.
      await erase(name)
      const sealed = await seal(text)
      await inDatabase('readwrite', records => records.put(sealed, name))
      memory.delete(name)
    }),

  remove: (name: string) =>
    inTurn(async () => {
      memory.delete(name)
      await erase(name)
    }),
}
