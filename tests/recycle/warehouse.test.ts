import { expect, test } from 'vitest'
import { statusWord, type StatusView } from '@/recycle/warehouse/goods'

test.each<[status: number | string | undefined, platform: string, StatusView, word: string]>([
  ['10', '', {}, '未出库'],
  [10, '', { filter: '25' }, '未出库'],
  [60, '', { filter: '25', viewer: 'factory' }, '待出库'],
  [30, '', {}, '待出库'],
  [40, 'SCZX', {}, '待出库'],
  [40, 'HSGC', {}, '运输中'],
  [40, 'JZZYD', {}, ''],
  [60, '', {}, '已出库'],
  [60, '', { viewer: 'factory' }, '已入库'],
  [50, '', { viewer: 'factory' }, '已出库'],
  [10, '', { viewer: 'receiver' }, '待入库'],
  [40, 'HSGC', { viewer: 'receiver' }, ''],
  [undefined, '', {}, ''],
])('status %s of platform "%s", seen as %o, reads "%s"', (goodsStatus, goodsSysPlatform, view, word) => {
  expect(statusWord({ goodsStatus, goodsSysPlatform }, view)).toBe(word)
})
