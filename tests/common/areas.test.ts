import { afterEach, expect, test, vi } from 'vitest'
import { forgetAreas, getAreaData, getPickAreaData } from '@/common/session/areas'
import { http } from '@/platform/http'

const send = http.send
afterEach(() => {
  http.send = send
  forgetAreas()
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
  const picker = getPickAreaData()
  expect(picker).toEqual([])
  const districts = [{ text: '江岸区', value: 111 }]
  const provinces = [{ text: '湖北省', value: 1, children: [{ text: '武汉市', value: 11, children: districts }] }]
  await vi.waitFor(() => expect(picker).toEqual(provinces))

  expect(getPickAreaData()).toEqual(provinces)
  expect((await getAreaData('111'))?.label).toBe('江岸区')
  expect(await getAreaData(41)).toBeUndefined()
  expect(asked).toBe(1)
})
