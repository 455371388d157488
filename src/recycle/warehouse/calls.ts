import type { Change } from '@/common/records/action'
import { requests } from '@/common/requests/backend'
import { dataOf, rowsOf } from '@/common/requests/reply'
import { byPallet, type GoodsRecord, type GoodsTotalRow } from './goods'

export interface StockFilter {
  /** 0 all, 10 in stock, 25 awaiting dispatch, 55 dispatched, 60 stored by a factory. */
  goodsStatus?: string
  /** The library sends none. */
  showType?: string
}

export const readTotals = async (filter: StockFilter) =>
  rowsOf(
    await requests.doPostRecycle<GoodsTotalRow[]>('goodsAppController/queryGoodsTotalByRecord', {
      type: '1',
      ...filter,
    }),
  )

export const readGoods = async (typeName: string, filter: StockFilter & { hasTpNo?: -1 }) =>
  rowsOf(
    await requests.doPostRecycle<GoodsRecord[]>('goodsAppController/queryGoodsInfoByRecordAndType', {
      typeName,
      ...filter,
    }),
  )

export const readGoodsByCode = async (s: string) =>
  dataOf(await requests.doPostRecycle<GoodsRecord>('/goodsAppController/queryGoodsQrcode', { s }))

export const readNewPalletCode = async () =>
  dataOf(await requests.doPostRecycle<string>('goodsAppController/getGoodsTpNo', {}))

export const idsOf = (batteries: Pick<GoodsRecord, 'goodsId'>[]) =>
  batteries.map(({ goodsId }) => String(goodsId ?? ''))

const readContent = async (goodsTpNo: string) =>
  idsOf(await readGoods(goodsTpNo, { goodsStatus: '0', showType: byPallet }))

/** Replaces the whole content of the pallet. */
const setContent = (goodsTpNo: string, ids: string[]) =>
  requests.doPostRecycle('/goodsAppController/updateGoodsTpNo', { goodsTpNo, goodsIdStrList: ids.join(',') })

async function holdsExactly(goodsTpNo: string, ids: string[]) {
  const content = new Set(await readContent(goodsTpNo))
  return content.size === new Set(ids).size && ids.every(id => content.has(id))
}

export const createPallet = (goodsTpNo: string, ids: string[]): Change => ({
  key: ['create pallet', goodsTpNo, ids],
  send: () => setContent(goodsTpNo, ids),
  isDone: () => holdsExactly(goodsTpNo, ids),
})

export interface PalletEdit {
  picked?: string[]
  scanned?: string[]
  removed?: string[]
}

/** The content is read right before: the rows on a screen can be filtered or out of date, and the rest would be lost. */
export function editPallet(goodsTpNo: string, { picked = [], scanned = [], removed = [] }: PalletEdit): Change {
  let ids: string[] | undefined
  return {
    key: ['edit pallet', goodsTpNo, picked, scanned, removed],
    async before() {
      const own = await readContent(goodsTpNo)
      ids = [...own, ...picked.filter(id => !own.includes(id)), ...scanned].filter(id => !removed.includes(id))
    },
    send: () => setContent(goodsTpNo, ids!),
    // A repeat starts from the content as it is by then, so it does no harm and needs no look-up first.
    isDone: async () => ids !== undefined && holdsExactly(goodsTpNo, ids),
  }
}
