import { describe, expect, test } from 'vitest'
import { goodsCodeOf, cardsFor, daysLeft, packOf, periodOf, titleOf } from '@/partner/giftPacks/packs'

describe('gift packs', () => {
  test('each group has its cards; the last two come with their record', () => {
    const packs = [
      { id: 1, gift_type: '2', is_get: -1 },
      { id: 2, gift_type: 2, is_get: 0 },
      { id: 3, gift_type: 9, is_get: 0 },
      { id: 4, gift_type: 8, is_get: '' },
      { id: 5, gift_type: 12, is_get: 0 },
    ]
    expect(cardsFor(true, packs).map(({ gift_type, id }) => [Number(gift_type), id])).toEqual([
      [1, undefined],
      [2, 2],
      [11, undefined],
      [3, undefined],
      [12, 5],
    ])
    expect(cardsFor(false, []).map(({ gift_type }) => gift_type)).toEqual([4, 5, 6, 7])
  })

  const [claimed, expired] = [
    { id: 'claimed', gift_type: 2, is_get: 1 },
    { id: 'expired', gift_type: 2, is_get: -1 },
  ]
  const open = { id: 'open', gift_type: '2', is_get: '0', past_time: '2023-08-14 23:59:59' }
  const lapsing = { id: 'lapsing', gift_type: 2, is_get: 0, past_time: '2023-07-20' }
  test.each([
    [[open, claimed], 'open'],
    [[open, lapsing, expired], 'lapsing'],
    [[lapsing, { ...open, past_time: '' }], 'lapsing'],
    [[claimed, expired], 'expired'],
    [[{ ...open, gift_type: 3 }], undefined],
  ])('of several packs the one that lapses first can be claimed: %#', (packs, id) =>
    expect(packOf(packs, 2)?.id).toBe(id),
  )

  test.each([
    [{ gift_type: 2, star_level_show: 3 }, '3_GIFT_BAG2'],
    [{ gift_type: 2, star_level_show: '' }, 'GIFT_BAG2'],
    [{ gift_type: '11' }, 'GIFT_BAG11'],
  ])('%j has the goods of %s', (pack, code) => expect(goodsCodeOf(pack)).toBe(code))

  test.each([
    ['2023-07-16 12:00:00', 1],
    ['2023-07-15 20:00:00', 0],
    ['2023-07-13 18:00:00', -1],
    ['2023-07-18', 3],
    ['', undefined],
    [undefined, undefined],
  ])('due at %s: %s days left', (past_time, days) =>
    expect(daysLeft({ past_time }, new Date('2023-07-15T00:00:00').getTime())).toSatisfy(
      // Less than a day is no minus.
      (left: number | undefined) => `${left}` === `${days}`,
    ),
  )

  test('a period needs both its dates', () => {
    expect(periodOf({ add_time: '2023-07-15 00:00:00', last_time: '2023-08-14 23:59:59' })).toBe('23.07.15-23.08.14')
    expect(periodOf({ add_time: '2023-07-15 00:00:00', last_time: null })).toBe('')
  })

  test.each([
    [5, '认证店司机礼包'],
    [7, ''],
    [99, ''],
  ])('type %s is titled "%s"', (type, title) => expect(titleOf(type)).toBe(title))
})
