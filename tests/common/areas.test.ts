import { afterEach, expect, test, vi } from 'vitest'
import { readAreas, areasToPick, refreshAreas } from '@/common/session/areas'
import { http, NetworkError } from '@/platform/http'
import { storage } from '@/platform/storage'

const send = http.send
afterEach(() => {
  http.send = send
  storage.remove('areaData')
})

const rows = [
  { id: 1, pid: 0, name: '湖北省' },
  { id: 11, pid: 1, name: '武汉市' },
  { id: 111, pid: '11', name: '江岸区' },
  { id: 1111, pid: 111, name: '一元街' },
  { id: 2, pid: null, name: '湖南省' },
  { id: 3, pid: 0, name: '进出口贸易公司' },
  { id: 31, pid: 3, name: '一部' },
  { id: 4, pid: 99, name: 'Velmora Malaysia' },
  { id: 41, pid: 4, name: 'Cheras' },
]

test('the pickers fill by themselves when the areas come, with real places only and three levels', async () => {
  let asked = 0
  http.send = async () => (asked++, { status: 200, text: JSON.stringify(rows), header: () => null })
  const picker = areasToPick()
  expect(picker).toEqual([])
  const districts = [{ text: '江岸区', value: 111 }]
  const provinces = [{ text: '湖北省', value: 1, children: [{ text: '武汉市', value: 11, children: districts }] }]
  await vi.waitFor(() => expect(picker).toEqual(provinces))

  expect(areasToPick()).toEqual(provinces)
  expect((await readAreas('111'))?.label).toBe('江岸区')
  expect(await readAreas(41)).toBeUndefined()
  expect(asked).toBe(1)
})

const answer = (text: string) => async () => ({ status: 200, text, header: () => null })
const names = (picker: { text: string }[]) => picker.map(({ text }) => text)

test('the stored areas serve until fresh ones have come, which then take their place in the picker', async () => {
  http.send = answer(JSON.stringify(rows))
  await readAreas()
  http.send = answer(JSON.stringify([...rows, { id: 21, pid: 2, name: '长沙市' }]))
  const picker = areasToPick({ fresh: true })
  expect(names(picker)).toEqual(['湖北省'])
  await vi.waitFor(() => expect(names(picker)).toEqual(['湖北省', '湖南省']))
  expect((await readAreas(21))?.label).toBe('长沙市')
})

test.each([
  ['lost', () => Promise.reject(new NetworkError('areas'))],
  ['an error page', answer('<html>502</html>')],
  ['empty', answer('[]')],
])('the stored areas stay when the fresh answer is %s', async (_, fail) => {
  http.send = answer(JSON.stringify(rows))
  await readAreas()
  http.send = fail
  const picker = areasToPick({ fresh: true })
  await refreshAreas()
  expect([names(picker), names(areasToPick())]).toEqual([['湖北省'], ['湖北省']])
})
