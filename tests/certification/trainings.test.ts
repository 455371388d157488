import { expect, test } from 'vitest'
import { consentOf, type TrainingRecord } from '@/certificationShop/training/records'

test.each<[Partial<TrainingRecord>, ReturnType<typeof consentOf>]>([
  [{ rzStatus: 1 }, 'awaited'],
  [{ rzStatus: '2', is_refuse: null }, 'awaited'],
  [{ rzStatus: 2, is_refuse: '' }, 'awaited'],
  [{ rzStatus: 2, is_refuse: 0 }, 'refused'],
  [{ rzStatus: 2, is_refuse: 1 }, undefined],
  // It has refused once, and agreed since.
  [{ rzStatus: 3, is_refuse: 0 }, 'agreed'],
])('the answer of a shop whose training says %j', (training, consent) => {
  expect(consentOf({ id: '1', ...training })).toBe(consent)
})
