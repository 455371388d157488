import { expect, it } from 'vitest'
import { deliveryAreas } from '@/cloud/staff/deliveryAreas'
import { byLetter, type Person } from '@/cloud/staff/people'

it('groups people by their letters, those without one first', () => {
  const rows = ['B one', '1 two', 'A three', 'B four'].map(text => {
    const [letter, name] = text.split(' ')
    return { letter, name } as Person
  })
  expect(byLetter(rows).map(({ name }) => name)).toEqual(['two', 'three', 'one', 'four'])
})

it('names a delivery area by what stands before the first "区"', () => {
  const area = (maxArea: string) => [{ maxArea, pro: '湖北省', city: ['襄阳市', '随州市'] }]
  expect(deliveryAreas({ dealerAreaInfoStr: [area('华中区一区'), area('华东'), [], null] })).toEqual([
    { region: '华中', place: '湖北省(襄阳市,随州市)' },
    { region: '', place: '湖北省(襄阳市,随州市)' },
  ])
  expect(deliveryAreas({ dealerAreaInfoStr: '' })).toEqual([])
})
