import { expect, test } from 'vitest'
import type { EnteredParts, MatchingOrder, NewPart, OldPart, OrderForm, OrderReply } from '@/afterSale/orders/records'
import { feeOf, newCode, partsShown, submissionOf } from '@/afterSale/orders/rules'
import { isByHand, oldFigures, turnoverOldStart, turnoverStart } from '@/afterSale/turnover/rules'

const stored: NewPart = { goodsBarcode: 'N1', goodsType: 'T', newGoodsId: 1, detailId: 2, orderId: 3, goodsCount: '1' }
const back: OldPart = { lostStatus: '074', goodsBarcode: 'O1', oldFileId: '9', oldGoodsId: 4, orderId: 3 }
const lost = (goodsCount: string): OldPart => ({ lostStatus: '072', goodsCount, goodsRemark: '遗失' })

const states = {
  fresh: { orderStatus: 910, submitStatus: 0 },
  draft: { orderStatus: '910', submitStatus: '2' },
  returned: { orderStatus: 915, submitStatus: 1 },
}
const reply = (state: keyof typeof states): OrderReply => ({
  qualityOrderMap: { orderId: 3, typeNo: '1002', updateTime: 'u1', ...states[state] } as MatchingOrder,
  newDetailList: [{ goodsModel: 'T200', goodsCount: '2' }],
  deliveryGoodsList: [stored],
  orderOldGoodsMapList: [back, lost('2')],
})

function sent(state: keyof typeof states, entered: EnteredParts = {}, hasOld: boolean | undefined = true) {
  const form: OrderForm = { realTime: '', photos: ['7'], remark: '', hasOld }
  const fields = submissionOf(reply(state), entered, form, 1)
  return {
    delivered: JSON.parse(fields.deliveryGoodsList) as NewPart[],
    old: JSON.parse(fields.oldGoodsList) as OldPart[],
  }
}

test('lost batteries count by their number, others by one', () => {
  expect(oldFigures([lost('3'), lost('2'), back])).toEqual({ count: 6, lost: 5, anyLost: '是' })
  expect(oldFigures([back, back, back])).toEqual({ count: 3, lost: 0, anyLost: '否' })
})

test('old batteries go out only while there are some by the answer', () => {
  expect(sent('returned').old).toEqual([
    { lostStatus: '074', goodsBarcode: 'O1', fileId: '9', goodsCount: 1 },
    lost('2'),
  ])
  for (const answer of [false, undefined]) {
    const form: OrderForm = { realTime: '', photos: [], remark: '', hasOld: answer }
    expect(submissionOf(reply('draft'), { old: [back] }, form, 2).oldGoodsList).toBe('[]')
  }
  expect(sent('fresh').old).toEqual([])
  expect(sent('fresh', { old: [{ ...back, key: 'a' }] }).old).toMatchObject([{ goodsBarcode: 'O1', goodsCount: 1 }])
})

test('delivered batteries go out with all their fields, and none whose code was wiped', () => {
  expect(sent('returned').delivered).toEqual([{ ...stored, servicerPrice: 60 }])
  expect(sent('returned', { delivered: [{ ...stored, barCode: '', key: 'a' }] }).delivered).toEqual([])
  const byHand = { barCode: 'H1', arrIndex: '0', servicerPrice: '0', goodsModel: '' }
  expect(sent('fresh', { delivered: [{ ...byHand, key: 'a', codeState: 'known' }] }).delivered).toEqual([
    { ...byHand, goodsBarcode: 'H1' },
  ])
})

test.each<[keyof typeof states, EnteredParts, string[], number]>([
  ['fresh', {}, [], 0],
  ['draft', {}, ['N1'], 2],
  ['returned', {}, ['N1'], 2],
  ['returned', { delivered: [], old: [back] }, [], 1],
])(
  'the entry pages of a %s order start with what was entered, else with what is stored',
  (state, entered, codes, old) => {
    expect(turnoverStart(reply(state), entered).map(newCode)).toEqual(codes)
    expect(turnoverOldStart(reply(state), entered)).toHaveLength(old)
    expect(partsShown(reply(state), entered).old).toHaveLength(old)
  },
)

test('a fee that was never given is the usual one, as it is shown and as it goes out; a typed 0 stays', () => {
  const rows = [undefined, '', 0, '0', 45].map(servicerPrice => ({ barCode: 'N1', servicerPrice }))
  const fees = [60, 60, 60, '0', 45]
  expect(rows.map(feeOf)).toEqual(fees)
  expect(sent('fresh', { delivered: rows }).delivered.map(row => row.servicerPrice)).toEqual(fees)
})

test('the first row can be entered by hand too', () => {
  expect([{ arrIndex: '0' }, { manualEntry: 1 }, { manualEntry: '0' }, {}].map(isByHand)).toEqual([
    true,
    true,
    false,
    false,
  ])
})
