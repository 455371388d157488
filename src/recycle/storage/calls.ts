import { requests } from '@/common/requests/backend'
import { dataOf, rowsOf } from '@/common/requests/reply'
import type { Figure } from '../orders/records'
import { callTransfers } from '../transfers/calls'
import type { GoodsRecord } from '../warehouse/goods'

/** One battery type of an order: how many wait for storage, and how many of those are scanned. */
interface ScannedTypeCount {
  goodsTypeName?: string
  inGoodsNum?: Figure
  scanGoodsNum?: Figure
}

/** One step in a battery's life. */
interface GoodsLogEntry {
  glInfo?: string
  glRemark?: string
  glAddTime?: string
}

/** A battery by its code, with the transfer order that it is loaded on. */
export const readLoadedBattery = async (goodsHsNo: string) =>
  dataOf(await callTransfers<GoodsRecord>('getGoods', { goodsHsNo }))

export const readLoadedPallet = async (goodsTpNo: string) =>
  rowsOf(await requests.recycling<GoodsRecord[]>('/orderAppService/getGoodsListByTpNo', { goodsTpNo }))

export const readScannedCounts = async (toId: string, goodsIds: string[]) =>
  rowsOf(await callTransfers<ScannedTypeCount[]>('getScanGoodsType', { toId, goodsIds: goodsIds.join(',') }))

export const readBattery = async (goodsId: string) =>
  dataOf(await requests.recycling<GoodsRecord>('goodsAppController/queryGoodsInfoById', { goodsId }))

export const readBatteryLog = async (glGoodsHsNo: string) =>
  rowsOf(await requests.recycling<GoodsLogEntry[]>('goodsAppController/queryGoodsLoglist', { glGoodsHsNo }))
