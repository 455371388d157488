import type { Change } from '@/common/records/action'
import { changedRecord } from '@/common/records/recordChange'
import { requests } from '@/common/requests/backend'
import { dataOf, rowsOf } from '@/common/requests/reply'
import { byPallet, type GoodsRecord, type GoodsTotalRow } from './goods'

interface StockFilter {
  /** 0 all, 10 in stock, 25 awaiting dispatch, 55 dispatched, 60 stored by a factory. */
  goodsStatus?: string
  /** The library sends none. */
  showType?: string
}

export const readTotals = async (filter: StockFilter) =>
  rowsOf(
    await requests.recycling<GoodsTotalRow[]>('goodsAppController/queryGoodsTotalByRecord', {
      type: '1',
      ...filter,
    }),
  )

export const readGoods = async (typeName: string, filter: StockFilter & { hasTpNo?: -1 }) =>
  rowsOf(
    await requests.recycling<GoodsRecord[]>('goodsAppController/queryGoodsInfoByRecordAndType', {
      typeName,
      ...filter,
    }),
  )

export const readGoodsByCode = async (s: string) =>
  dataOf(await requests.recycling<GoodsRecord>('/goodsAppController/queryGoodsQrcode', { s }))

export const readNewPalletCode = async () =>
  dataOf(await requests.recycling<string>('goodsAppController/getGoodsTpNo', {}))

export const idsOf = (batteries: Pick<GoodsRecord, 'goodsId'>[]) =>
  batteries.map(({ goodsId }) => String(goodsId ?? ''))

const readContent = async (goodsTpNo: string) =>
  idsOf(await readGoods(goodsTpNo, { goodsStatus: '0', showType: byPallet }))

/** Replaces the whole content of the pallet. */
const setContent = (goodsTpNo: string, ids: string[]) =>
  requests.recycling('/goodsAppController/updateGoodsTpNo', { goodsTpNo, goodsIdStrList: ids.join(',') })

/** A pallet's content, which has become what was asked when it holds all of `ids` and none of the others. */
const contentOf = (goodsTpNo: string, entered: 'nothing' | object, ids: string[], isOther: (id: string) => boolean) =>
  changedRecord({
    name: `content of pallet ${goodsTpNo}`,
    entered,
    // The backend may give the same batteries in another order.
    read: async () => (await readContent(goodsTpNo)).sort(),
    isDone: now => ids.every(id => now.includes(id)) && !now.some(isOther),
  })

export const createPallet = (goodsTpNo: string, ids: string[]): Change => ({
  record: contentOf(goodsTpNo, 'nothing', ids, id => !ids.includes(id)),
  send: () => setContent(goodsTpNo, ids),
})

interface PalletEdit {
  picked?: string[]
  scanned?: string[]
  removed?: string[]
}

/** It starts from the content as just read: the rows on a screen can be filtered or out of date. */
export const editPallet = (goodsTpNo: string, { picked = [], scanned = [], removed = [] }: PalletEdit): Change => ({
  record: contentOf(goodsTpNo, { picked, scanned, removed }, [...picked, ...scanned], id => removed.includes(id)),
  async send(now?: string[]) {
    const own = now ?? (await readContent(goodsTpNo))
    const ids = [...own, ...picked.filter(id => !own.includes(id)), ...scanned].filter(id => !removed.includes(id))
    return setContent(goodsTpNo, ids)
  },
})
