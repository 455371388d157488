import { expect, test } from 'vitest'
import { cityGroups } from '@/customerVisit/weekly/cities'
import { reportWeek, shortPeriod, tripDays } from '@/customerVisit/weekly/week'

test.each([
  ['a Monday', '2024-08-05', '2024-08-05~2024-08-11', '24-08-05~24-08-11', '2024-08-12', '2024-08-18'],
  ['the Sunday of that week', '2024-08-11', '2024-08-05~2024-08-11', '24-08-05~24-08-11', '2024-08-12', '2024-08-18'],
  ['a week of two months', '2024-08-01', '2024-07-29~2024-08-04', '24-07-29~24-08-04', '2024-08-05', '2024-08-11'],
  ['a week of two years', '2025-01-05', '2024-12-30~2025-01-05', '24-12-30~25-01-05', '2025-01-06', '2025-01-12'],
])('%s belongs to its report', (_what, day, weeklyPeriod, short, planStart, planEnd) => {
  expect(reportWeek(day)).toMatchObject({ weeklyPeriod, planStart, planEnd })
  expect(shortPeriod(weeklyPeriod)).toBe(short)
})

test('a trip names its days as people say them', () => {
  expect(tripDays(['2024-08-12', '2024-08-12'])).toBe('8月12日')
  expect(tripDays(['2024-08-12', '2024-08-14'])).toBe('8月12日-8月14日')
})

test('every city stands once, under the letter it is looked for', () => {
  const cities = cityGroups.flatMap(group => group.cities)
  expect(new Set(cities.map(({ value }) => value)).size).toBe(cities.length)
  const letterOf = (name: string) => cityGroups.find(group => group.cities.some(city => city.name === name))?.letter
  expect(['重庆市', '长沙市', '厦门市', '六安市', '台州市', '亳州市'].map(letterOf).join('')).toBe('CCXLTB')
})
