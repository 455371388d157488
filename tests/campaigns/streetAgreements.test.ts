import { expect, test } from 'vitest'
import { providerAgreement, shopAgreement, type StreetAgreement } from '@/campaigns/streets/agreements'

const textOf = ({ articles }: StreetAgreement, at: number) =>
  articles[at].clauses
    .flat()
    .map(part => (typeof part === 'string' ? part : part.text))
    .join('')

const term = { qyTime: '2024-02-03', ztTime: '2025-02-02', brand: 'Karsto' }

test.each([
  [3, '至少8家', '1080只，其中启停电池（EFB、ZAV）216只', '3KM至少216只'],
  ['3', '至少8家', '1080只，其中启停电池（EFB、ZAV）216只', '3KM至少216只'],
  [5, '至少13家', '1788只，其中启停电池（EFB、ZAV）367只', '5KM至少367只'],
  [undefined, '至少13家', '1788只，其中启停电池（EFB、ZAV）367只', 'KM至少367只'],
])('a street of %s km has its own targets', (street_km, shops, batteries, last) => {
  const agreement = providerAgreement({ ...term, street_km })
  expect(textOf(agreement, 1)).toContain(shops)
  expect(textOf(agreement, 1)).toContain(batteries)
  expect(agreement.targets.rows.at(-1)?.at(-1)).toBe(last)
})

test.each([
  [1, '年销量240只，其中启停电池（EFB、ZAV）至少72只'],
  ['3', '年销量96只，其中启停电池（EFB、ZAV）至少15只'],
  [4, '年销量只，其中启停电池（EFB、ZAV）至少只'],
])('a shop of type %s has its own targets', (zds_type, text) => {
  expect(textOf(shopAgreement({ ...term, zds_type }), 1)).toContain(text)
})

test('the term has its dates, or empty places', () => {
  expect(textOf(shopAgreement(term), 0)).toBe('本协议有效期一年，自2024年02月（签署之日）起，至2025年02月02日止。')
  expect(textOf(providerAgreement({ qyTime: '' }), 0)).toBe('本协议有效期一年，自年月（签署之日）起，至年月日止。')
})
