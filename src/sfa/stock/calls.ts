import { globalData } from '@/app/globalData'
import type { Change } from '@/common/records/action'
import { changedRecord } from '@/common/records/recordChange'
import { callSales, requests } from '@/common/requests/backend'
import { needed } from '@/common/requests/failure'
import { dataOf, pageOf, rowsOf, type Maybe } from '@/common/requests/reply'
import { sameSession, sessionUser } from '@/common/session/current'
import type { SalesUserDetail } from '@/common/session/records'
import { sameBarcode } from '@/common/trade/batteryCode'
import { isSet } from '@/common/values/codes'
import { loginUserId, ownUserId } from '../cart/buyer'
import type { StockInRow } from './pending'
import type { BatteryTrail, GoodsStorageStatus, StockBattery } from './records'

export const userType = () => sessionUser()?.userType ?? ''

/**
 * The id of the dealer whose stock it is. The session reads this record once, and on a bad network goes on without it:
 * then it is read here, so that nothing goes out in nobody's name.
 */
async function readHolder() {
  if (!globalData.salesUser && ownUserId()) {
    const isSameSession = sameSession()
    const record = dataOf(await requests.sfa<SalesUserDetail>('/login/userInfo', { userId: ownUserId() }))
    if (isSameSession()) globalData.salesUser ??= record
  }
  return needed(globalData.salesUser?.dealer_id)
}

type ScannedGoods = Partial<StockInRow>

function rowOf(barCode: string, goods: ScannedGoods): StockInRow {
  const { goodsSku, goodsName, goodsModel, goodsBrand, goodsSeries, type } = goods
  return { barCode, goodsSku, goodsName, goodsModel, goodsBrand, goodsSeries, type: type || 0 }
}

const scanFields = async (barcode: string) => ({
  barcode,
  dealerId: await readHolder(),
  userType: userType(),
})

/** One row, or none when the backend names no goods. */
export async function readBattery(code: string) {
  const goods = dataOf(await requests.sfa<ScannedGoods>('goodsStorage/scanBarcodeGoods', await scanFields(code)))
  return goods ? [rowOf(code, goods)] : []
}

/** The batteries in a carton, each once. */
export async function readCarton(text: string) {
  const reply = await requests.sfa<ScannedGoods[]>('goodsStorage/scanBarcodeGoodsList', await scanFields(text))
  const rows = rowsOf(reply).flatMap(goods => (goods.barCode ? rowOf(String(goods.barCode), goods) : []))
  return [...new Map(rows.map(row => [row.barCode.toUpperCase(), row])).values()]
}

export interface StockInOutcome {
  /** -1: nothing was taken in, and `barcodeList` names the codes in the way. */
  code?: number | string
  msg?: string
  barcodeList?: Maybe<string[]>
  inStorageCount?: number | string
  inStorageTime?: string
  inStorageNo?: string
}

interface StockQuery {
  /** Empty for every month. */
  yearMonth: string
  status: GoodsStorageStatus
  keyName: string
  goodsBarCode?: string
}

export async function readStock({ status, goodsBarCode = '', ...query }: StockQuery, page: number, limit: number) {
  const dealerId = userType() === 'YWJL' ? needed(loginUserId()) : await readHolder()
  const fields = { ...query, goodsStatus: status || '', goodsBarCode, page, limit, userType: userType(), dealerId }
  return pageOf(await requests.sfa<StockBattery[]>('goodsStorage/getGoodsStorageList', fields, 'GET'))
}

/** Takes in all of them or none: the stock tells when it got the first one. */
export const saveStockIn = (rows: StockInRow[]): Change<StockInOutcome> => ({
  record: changedRecord({
    name: 'stock-in',
    entered: { codes: rows.map(({ barCode }) => barCode) },
    listedOn: '/sfa/pages/batteryHolder/index',
    // By the battery's code: the next try may begin with another one.
    async read(): Promise<Record<string, string>> {
      const [{ barCode }] = rows
      const found = await readStock({ yearMonth: '', status: 0, keyName: '', goodsBarCode: barCode }, 1, 10)
      return { [barCode]: found.rows.find(row => sameBarcode(row.goodsBarCode, barCode))?.lastStorageTime ?? '' }
    },
    isDone: now => Object.values(now).every(isSet),
  }),
  maybeDone: '网络异常，可能已经入库，请到新电池库核对',
  before: async () => void (await readHolder()),
  send: () =>
    requests.sfa<StockInOutcome>('goodsStorage/saveGoodsStorageInfo', {
      inStorageDealerId: needed(globalData.salesUser?.dealer_id),
      inStorageDealerName: globalData.salesUser?.dealer_name ?? '',
      inStorageDealerType: userType(),
      inStorageGoodsJson: JSON.stringify(rows),
    }),
})

export const readTrail = async (barcode: string) =>
  dataOf(await callSales<BatteryTrail>('goodsStorage/getGoodsStorageScanLog', { barcode }, 'GET'))
