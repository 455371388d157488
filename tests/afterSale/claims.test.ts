import { describe, expect, test } from 'vitest'
import type { ClaimReply } from '@/afterSale/claims/records'
import { lostCountOf, partsAtStart, partsOut } from '@/afterSale/claims/rules'

const reply = (orderStatus: string, canEdit: string, oldGoodsList: ClaimReply['oldGoodsList']): ClaimReply => ({
  qualityOrderMap: { orderId: '1', orderStatus },
  oldGoodsList,
  canEdit,
})
const lost = { goodsModel: 'A', lostStatus: '072', lostCount: 2, oldFileId: '9' }
const there = { goodsModel: 'B', lostStatus: '074', lostCount: 0, oldFileId: '' }
const silent = { goodsModel: 'C' }

describe('the answers with which a claim opens', () => {
  test.each([
    ['assigned', '921', '074', false, ['/', '/', '/']],
    ['assigned, for a manager', '921', '074', true, ['否/0', '否/0', '否/0']],
    ['returned', '925', '074', false, ['是/2/9', '否/0', '/']],
    ['returned, for a manager', '925', '074', true, ['是/2/9', '否/0', '否/0']],
    ['returned, entered on the phone', '925', '072', false, ['否/0', '否/0', '否/0']],
    ['collected', '930', '074', false, ['是/2/9', '否/0', '否/']],
    ['collected, for a manager', '930', '074', true, ['是/2/9', '否/0', '否/']],
  ])('%s', (_, status, canEdit, asManager, answers) => {
    const parts = partsAtStart(reply(status, canEdit, [lost, there, silent]), asManager)
    expect(
      parts.map(({ inputs, lostCount, fileId }) => `${inputs}/${lostCount ?? ''}${fileId && `/${fileId}`}`),
    ).toEqual(answers)
  })

  test('a claim without parts gets one, which goes as not lost', () => {
    const parts = partsAtStart(reply('921', '074', []), false)
    expect(partsOut(parts, '074')).toMatchObject([{ lostStatus: '074', lostCount: 0, fileId: '', goodsCount: '1' }])
  })
})

test.each([
  ['2', '2', undefined],
  ['', '', '数量不能为零'],
  ['0', '', '数量不能为零'],
  ['1.5', '15', '请输入0-9的正整数'],
  ['9.9', '', '数量不能大于总数量'],
  ['21', '', '数量不能大于总数量'],
])('"%s" of 20 lost batteries', (typed, count, problem) => {
  expect(lostCountOf(typed, '20')).toEqual({ count, problem })
})
