import type { Change } from '@/common/records/action'
import { setsOnly } from '@/common/records/recordChange'
import { requests } from '@/common/requests/backend'
import { orderIn } from '@/common/records/lostOrder'
import { exact } from '@/common/values/numbers'
import type { PriceRuleRow } from '@/common/values/prices'
import { dataOf, rowsOf } from '@/common/requests/reply'
import { sessionUser } from '@/common/session/current'
import { companyId, recyclingUserId } from '@/common/session/recyclingAccount'
import { readTypeNames } from '../intake/calls'
import { callOrders } from '../orders/calls'
import type { CreatedOrder, Figure } from '../orders/records'
import { allTypes, priceFor } from '../prices/prices'
import { callTransfers, ownActorId } from '../transfers/calls'
import { readNearbyUnits } from '../units/units'
import type { CashCouponRow, CouponBalance } from './coupons'
import type { StockLineRow, TransferStockLine } from './lines'

/** The user's stock of one type, from the recycling channels whose name holds `saleName`. */
export const readStockLines = async (typeName: string, saleName: string) =>
  rowsOf(
    await requests.recycling<StockLineRow[]>('goodsAppController/queryGoodsInfoByRecordAndType', {
      saleName,
      showType: '1',
      typeName,
      type: '3',
    }),
  )

/** What a factory pays on a day. */
export const readDayPrices = async (recordId: string, gpEffectiveDate: string) =>
  rowsOf(
    await requests.recycling<PriceRuleRow[]>('/BaseRecordInfoService/queryRecordPriceList', {
      recordId,
      gpEffectiveDate,
      gpPrcie: 1,
    }),
  )

/** The battery types that a list prices: all of them where one price holds for "全部类型". */
export async function readPricedTypes(prices: PriceRuleRow[]) {
  if (!prices.some(row => row.gpRuleName === allTypes)) return prices
  return (await readTypeNames()).map(type => ({ ...priceFor(type, prices), gpRuleName: type }))
}

/** @param jzzydUserId the user of the transfer point that buys; empty for a factory */
export const readCouponBalance = async (jzzydUserId: string) =>
  dataOf(
    await requests.recycling<CouponBalance>('BaseRecordInfoService/queryUseWeight', {
      userId: sessionUser()?.userId || recyclingUserId(),
      jzzydUserId,
    }),
  ) ?? {}

export const readLastPayee = async () => dataOf(await callTransfers<string>('queryRecentlyReceiverName', {}))

export const readNearbyFactories = () => readNearbyUnits({ recordId: companyId(), sysPlatformStrList: 'HSGC' })

/** A line of the short form. */
export const shortEntry = (line: TransferStockLine) => ({
  tgGoodsId: line.goodsId,
  tgGoodsPrice: exact(line.priceBat).toNumber(),
  tgGoodsWeight: exact(line.outBat).toNumber(),
})

export const transferEntry = (line: TransferStockLine) => ({
  ...shortEntry(line),
  hasCashCoupon: line.hasCashCoupon ?? '',
  cashCouponId: line.cashCouponId ?? '',
  tgGoodsCount: line.goodsCount,
})

export interface TransferFields {
  recordId: string
  carNo: string
  /** The payee. */
  receiver: string
  toExceptDate: string
  toZyNo: string
  toGoodsList: ReturnType<typeof shortEntry>[]
  toRemark?: string
  toWbImg?: string
  qdLat?: Figure
  qdLng?: Figure
  qdAdder?: string
  /** The stored order that these replace; a repeat then does no harm. */
  toId?: string
}

/** Gives the order's id. */
export const saveTransfer = ({ toGoodsList, ...fields }: TransferFields): Change<string> => ({
  ...(fields.toId ? { record: setsOnly(`transfer order ${fields.toId}`, 'forms') } : orderIn('transfers')),
  send: () =>
    callTransfers('addOrder', { ...fields, toGoodsList: JSON.stringify(toGoodsList), operationId: ownActorId() }),
})

const saleEntry = (line: TransferStockLine) => ({
  goodsType: line.goodsType,
  goodsId: line.goodsId,
  goodsWeigth: line.outBat,
  payType: 'ZL',
  payTypeCount: line.outBat,
  payCityPrice: `${line.gpPrice || 0}元/吨`,
  goodsPayPrice: line.priceBat,
  goodsCount: line.goodsCount,
})

interface Sale {
  saleRecordId: string
  lines: TransferStockLine[]
  outRemark: string
  rewardAmount: number
  cashCouponInfo: CashCouponRow[]
}

export const sellToTransferPoint = (sale: Sale): Change<CreatedOrder> => ({
  ...orderIn('sold'),
  send: () =>
    callOrders('recycleAddOutOrderJZZYD', {
      saleRecordId: sale.saleRecordId,
      goodsInfo: JSON.stringify(sale.lines.map(saleEntry)),
      outRemark: sale.outRemark,
      ...(sale.rewardAmount && { ltqPrice: sale.rewardAmount }),
      cashCouponInfo: JSON.stringify(sale.cashCouponInfo),
    }),
})
