import { afterEach, expect, test, vi } from 'vitest'
import { protectedStore } from '@/platform/protectedStore'

const secret = { username: '13800000072', password: 'SECRET' }

afterEach(async () => {
  vi.restoreAllMocks()
  await protectedStore.remove('sample')
})

/** What somebody finds who opens the database. */
async function stored() {
  const answer = <Result>(request: IDBRequest<Result>) =>
    new Promise<Result>(resolve => (request.onsuccess = () => resolve(request.result)))
  const database = await answer(indexedDB.open('protected'))
  return answer(database.transaction('records').objectStore('records').get('sample')).finally(() => database.close())
}

test('a record is stored encrypted, under a key that cannot be exported', async () => {
  await protectedStore.set('sample', secret)
  const { key, data } = await stored()
  expect(new TextDecoder().decode(data)).not.toContain('SECRET')
  await expect(crypto.subtle.exportKey('raw', key)).rejects.toThrow()
  expect(await protectedStore.get('sample')).toEqual(secret)
})

test('a removal does not overtake the write before it', async () => {
  void protectedStore.set('sample', secret)
  void protectedStore.remove('sample')
  expect(await protectedStore.get('sample')).toBeUndefined()
  expect(await stored()).toBeUndefined()
})

test('without a key the record lasts in memory, and the former one is gone', async () => {
  await protectedStore.set('sample', { username: 'former' })
  vi.spyOn(crypto.subtle, 'generateKey').mockRejectedValue(new TypeError('insecure'))
  await protectedStore.set('sample', secret)
  expect(await protectedStore.get('sample')).toEqual(secret)
  expect(await stored()).toBeUndefined()
})
