import { expect, test } from 'vitest'
import { distanceText, gridPolygons, hasPosition, salesShare } from '@/sfa/customers/map'
import { cleaned } from '@/sfa/customers/texts'
import { drawnIn, type Spot } from '@/platform/map/map'

test.each([
  ['3', '2', '66.67'],
  [2, 1, '50'],
  ['0', '5', '0'],
  ['3.5', '2', '0'],
  ['3', '1.5', '0'],
  ['3', '', '0'],
  [undefined, '2', '0'],
])('of %s batteries sold, %s of ours are %s percent', (shopSales, companySales, share) => {
  expect(salesShare({ shopSales, companySales })).toBe(share)
})

test('a distance is told in whole metres, a missing one not as zero', () => {
  expect([120.5, '0', '', undefined].map(distanceText)).toEqual(['121', '0', '- -', '- -'])
})

test('a map draws what it shows, and of thousands no more than a phone can', () => {
  const area = { south: 30, west: 114, north: 31, east: 115 }
  const at = (latitude: number, longitude: number) => ({ latitude, longitude })
  expect(drawnIn(area, [at(30.5, 114.5), at(31.5, 114.5), at(30.5, 113.5)])).toEqual([at(30.5, 114.5)])
  expect(drawnIn(area, Array<Spot>(5000).fill(at(30.5, 114.5)))).toHaveLength(200)
})

test('a grid has a polygon for each ring, longitude first', () => {
  const rings = gridPolygons({ area_boundaries: '114.1,30.1;114.2,30.2$115,31;116,32' })
  expect(rings.map(({ points }) => points[0])).toEqual([
    { longitude: 114.1, latitude: 30.1 },
    { longitude: 115, latitude: 31 },
  ])
})

test('"null" and "undefined" are empty, zeros stay', () => {
  const customer = cleaned({ dealerId: 1, visitId: 'null', dealerAddressLatitude: 'undefined', deleteStatus: 0 })
  expect(customer).toEqual({ dealerId: 1, visitId: '', dealerAddressLatitude: '', deleteStatus: 0 })
  expect(hasPosition(customer)).toBe(false)
})
