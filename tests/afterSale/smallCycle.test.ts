import { expect, test } from 'vitest'
import type { EnteredParts, MatchingOrder, NewPart, OldPart, OrderForm, OrderReply } from '@/afterSale/orders/records'
import {
  cardsOf,
  codeOnBothSides,
  newCode,
  partsOut,
  smallCycleOldStart,
  smallCycleStart,
  submissionOf,
} from '@/afterSale/orders/rules'

const stored = (code: string, more: Partial<NewPart> = {}): NewPart => ({
  goodsBarcode: code,
  goodsType: 'AGM60',
  newGoodsId: 1,
  detailId: 2,
  orderId: 3,
  goodsCount: '1',
  ...more,
})
const old: OldPart = { goodsBarcode: 'O1', changeStatus: '072', oldFileId: '9', oldGoodsId: 4 }

const states = {
  fresh: { orderStatus: 910, submitStatus: 0 },
  draft: { orderStatus: '910', submitStatus: '2' },
  returned: { orderStatus: 915, submitStatus: 1 },
}
const reply = (state: keyof typeof states, more: Partial<OrderReply> = {}): OrderReply => ({
  qualityOrderMap: { orderId: 3, typeNo: '1001', updateTime: 'u1', ...states[state] } as MatchingOrder,
  newDetailList: [
    { goodsType: 'AGM60', goodsCount: '2' },
    { goodsType: 'AGM80', goodsCount: '1' },
  ],
  deliveryGoodsList: [],
  orderOldGoodsMapList: [],
  ...more,
})
const form: OrderForm = { realTime: '2026-05-06 07:08:09', photos: ['7', '8'], remark: '' }
const two = [stored('N1'), stored('N2')]

test.each<[string, OrderReply, EnteredParts, string[]]>([
  ['a new order', reply('fresh'), {}, ['']],
  ['a draft without batteries', reply('draft'), {}, ['']],
  ['a draft, by the counts of its own batteries', reply('draft', { deliveryGoodsList: two }), {}, ['N1', 'N2']],
  [
    'a draft whose counts are missing',
    reply('draft', { deliveryGoodsList: two.map(row => ({ ...row, goodsCount: '' })) }),
    {},
    ['N1', 'N2'],
  ],
  ['a returned order, by what was dispatched', reply('returned', { deliveryGoodsList: two }), {}, ['N1', 'N2', '']],
  [
    'a returned order for which more was delivered',
    reply('returned', { newDetailList: [{ goodsCount: '1' }], deliveryGoodsList: two }),
    {},
    ['N1', 'N2'],
  ],
  ['a returned order without batteries, by line', reply('returned'), {}, ['', '']],
  ['batteries saved before', reply('returned'), { delivered: [{ barCode: 'N9' }] }, ['N9']],
])('the new batteries start with: %s', (_name, order, before, codes) => {
  expect(smallCycleStart(order, before).map(newCode)).toEqual(codes)
})

test('old batteries start as stored, with their photo', () => {
  const rows = [old, { ...old, changeStatus: '074', oldFileId: '' }]
  expect(smallCycleOldStart(reply('draft', { orderOldGoodsMapList: rows }), {})).toMatchObject([
    { changeStatus: '是', fileId: '9' },
    { changeStatus: '否', fileId: '' },
  ])
})

const sent = (order: OrderReply, before: EnteredParts = {}) => {
  const fields = submissionOf(order, before, form, 1)
  return {
    ...fields,
    lines: JSON.parse(fields.newGoodsList),
    delivered: JSON.parse(fields.deliveryGoodsList),
    old: fields.oldGoodsList && JSON.parse(fields.oldGoodsList),
  }
}

test('a new order sends what was entered, without the marks of the screen', () => {
  const fields = sent(reply('fresh'), {
    delivered: [
      { key: 'a', codeState: 'known', barCode: 'N1', goodsSku: 'S', goodsType: 'AGM60' },
      { key: 'b', barCode: '' },
    ],
    old: [{ ...old, key: 'c', changeStatus: '是', fileId: '12', oldFileId: '12' }],
  })
  expect(fields).toMatchObject({ realTime: form.realTime, updateTime: 'u1', fileId: '7,8', submitStatus: 1 })
  expect(fields.delivered).toEqual([{ goodsBarcode: 'N1', goodsSku: 'S', goodsType: 'AGM60' }])
  expect(fields.old).toEqual([{ ...old, changeStatus: '072', fileId: '12', oldFileId: '12' }])
  expect(fields.lines[0]).toEqual({ goodsType: 'AGM60', goodsCount: '2' })
})

test.each<[string, OrderReply, EnteredParts, string[]]>([
  ['stored ones of a draft', reply('draft', { deliveryGoodsList: two }), {}, ['N1', 'N2']],
  [
    'no stored one whose code was wiped',
    reply('returned', { deliveryGoodsList: two }),
    { delivered: [{ ...two[0], barCode: '' }, two[1]] },
    ['N2'],
  ],
  ['none where all were wiped', reply('draft', { deliveryGoodsList: two }), { delivered: [{ barCode: '' }] }, []],
  ['none of an untouched new order', reply('fresh', { deliveryGoodsList: two }), {}, []],
])('delivered batteries that go out: %s', (_name, order, before, codes) => {
  const { delivered, lines, old } = sent(order, before)
  expect(delivered.map((row: NewPart) => row.goodsBarcode)).toEqual(codes)
  expect('goodsBarcode' in lines[0]).toBe(!codes.length)
  expect(old).toBe('')
})

test('a returned order sends its batteries as new ones', () => {
  expect(sent(reply('draft', { deliveryGoodsList: two })).delivered[0]).toEqual({
    goodsBarcode: 'N1',
    goodsType: 'AGM60',
    newGoodsId: 1,
  })
  expect(sent(reply('returned', { deliveryGoodsList: two })).delivered[0]).not.toHaveProperty('newGoodsId')
})

test('a removed photo stays removed', () => {
  const { old: rows } = sent(reply('draft'), { old: [{ ...old, fileId: '', oldFileId: '' }] })
  expect(rows[0].fileId).toBe('')
})

test('a battery goes out or comes back; one that was taken off blocks nothing', () => {
  const order = reply('draft', { deliveryGoodsList: [stored('o1')], orderOldGoodsMapList: [old] })
  expect(codeOnBothSides(partsOut(order, {}, form))).toBe(true)
  expect(codeOnBothSides(partsOut(order, { delivered: [stored('O1', { barCode: '' })] }, form))).toBe(false)
})

test('cards count by type, in the order of their first battery', () => {
  const rows = [stored('1', { goodsType: 'B' }), stored('2'), stored('3', { goodsType: 'B' }), stored('')]
  expect(cardsOf(rows).map(card => [card[0].goodsType, card.length])).toEqual([
    ['B', 2],
    ['AGM60', 1],
  ])
})
