import type { Change } from '@/common/records/action'
import { changedRecord } from '@/common/records/recordChange'
import { callOrderServer, type OrderServerCall } from '@/common/requests/backend'
import { isOneOf, sameCode } from '@/common/values/codes'
import { fixed } from '@/common/values/numbers'
import type { ListPage } from '@/common/records/pagedList'
import { dataOf, listIn, payloadOf, rowsOf, type Maybe } from '@/common/requests/reply'
import { cloudAccount } from '@/common/session/current'
import { ownDealerId } from '@/cloud/jobs/caller'
import type { ReturnJob } from '@/cloud/returns/returns'
import type { MonthOrderQuery, OrderFilter } from './filter'
import type {
  DeliveryOrderDetail,
  MonthBill,
  MonthBillOrderRow,
  MonthOrderCount,
  SettlementDetail,
  SettlementMonthRow,
  SettlementOrderRow,
  SettlementTotals,
} from './records'

/** Whose money it is; empty without an account, and then nothing is asked. */
export const billedDealer = () => String(cloudAccount().d_id ?? '')

const callSettlement = <Data>(optCode: string, fields: OrderServerCall) =>
  callOrderServer<Data>('settleAccount.dealer.service', optCode, fields)
const callWallet = <Data>(optCode: string, fields: OrderServerCall) =>
  callOrderServer<Data>('dealer.wallet.service', optCode, fields)

/** @param deductionType 2 for the whole list; the overview asks with a "1" */
export async function readBills(deductionType: '1' | 2): Promise<MonthBill[]> {
  const dealerId = billedDealer()
  return dealerId
    ? rowsOf(await callSettlement<MonthBill[]>('queryDealerWalletDeduction', { dId: dealerId, deductionType }))
    : []
}

async function readTotals(fields: OrderServerCall) {
  const dealerId = billedDealer()
  if (!dealerId) return undefined
  const totals = dataOf(await callSettlement<SettlementTotals>('queryTotalInfoCount', { dealerId, ...fields }))
  return { count: totals?.orderTotalCount || 0, sum: totals?.orderTotalSum || 0 }
}

/** Every choice of the list but a month's own orders is counted under this mark. */
const listed = { hasSettlement: 'pswcwjs' }

export const readSettledTotals = () => readTotals({ hasSettlement: 'pswcyjs' })
export const readUnsettledTotals = () => readTotals({ finishNoSettlement: 3, ...listed })
export const readListTotals = (filter: OrderFilter) => readTotals({ ...filter, ...listed })

export async function readOpenCount() {
  const dealerId = billedDealer()
  return dealerId
    ? (dataOf(await callSettlement<number | string>('queryNotCompleteDistribute', { dId: dealerId })) ?? 0)
    : undefined
}

export async function readMonths(filter: OrderFilter): Promise<SettlementMonthRow[]> {
  const dealerId = billedDealer()
  if (!dealerId) return []
  return rowsOf(await callSettlement<SettlementMonthRow[]>('queryYearMonthList', { dealerId, ...filter, ...listed }))
}

interface OrderPage {
  dataKey?: Maybe<SettlementOrderRow[]>
  totalCountKey?: Maybe<number | string>
}

/** One page of the orders of a month, or of those that a search finds. */
export async function readOrders(
  query: MonthOrderQuery | { orderOutId: string },
  pageNo: number,
  pageSize: number,
): Promise<ListPage<SettlementOrderRow>> {
  const dealerId = billedDealer()
  if (!dealerId) return { rows: [] }
  const data = dataOf(
    await callSettlement<OrderPage>('queryYearMonthOrderList', { ...query, dealerId, pageNo, pageSize }),
  )
  return { rows: listIn(data?.dataKey), total: data?.totalCountKey }
}

export const readSettlement = async (jobId: string): Promise<SettlementDetail> =>
  dataOf(await callSettlement<SettlementDetail>('querySettlementDetailInfo', { dId: jobId })) ?? {}

const callOrders = <Data>(optCode: string, jobId: string) =>
  callOrderServer<Data>('distribute.frame.service', optCode, { dId: jobId })

export const readDeliveryOrder = async (jobId: string) =>
  dataOf(await callOrders<DeliveryOrderDetail>('queryDistributeOrderDetail', jobId))

/** A return counts as found whenever it came, whatever code came with it. */
export async function readReturnOrder(jobId: string) {
  const reply = await callOrders<ReturnJob>('queryDistributeRefundOrderDetail', jobId)
  const order = payloadOf(reply)
  return order?.orderRefundInfo ? order : dataOf(reply)
}

export async function readBill(billId: string) {
  const dealerId = billedDealer()
  return dealerId
    ? dataOf(await callWallet<MonthBill>('queryDeductionTotalInfo', { dealerId, dedId: billId }))
    : undefined
}

/** The orders of a bill in one line. */
export async function readBillCount(billId: string) {
  const dealerId = billedDealer()
  if (!dealerId) return undefined
  const reply = await callWallet<MonthOrderCount[]>('queryDealerWalletDeductionDetailCount', {
    dealerId,
    dedId: billId,
  })
  return rowsOf(reply)[0]
}

/** The first orders of a bill. */
export async function readBillOrders(billId: string) {
  const dealerId = billedDealer()
  if (!dealerId) return undefined
  const reply = await callWallet<{ dataKey?: Maybe<(MonthBillOrderRow | null)[]> }>(
    'queryDealerWalletDeductionDetailForEditForPage',
    { dealerId, dedId: billId, pageSize: 10, pageNo: 1, payType: 9 },
  )
  return listIn(dataOf(reply)?.dataKey).filter(row => row != null)
}

/** The dealer agrees to a bill, to the amount that it has seen, and says how it wants to be paid. */
export const confirmBill = ({ dtId, dtMoney }: MonthBill, billId: string, payType: string): Change => ({
  record: changedRecord({
    name: `month bill ${billId}`,
    // The bill tells how it is to be paid.
    entered: 'nothing',
    async read() {
      const bill = await readBill(billId)
      return bill && { dtStatus: bill.dtStatus, dtMoney: fixed(bill.dtMoney), payType: bill.payType }
    },
    shown: { dtStatus: 2, dtMoney: fixed(dtMoney) },
    isDone: now => isOneOf(now.dtStatus, 3, 4) && sameCode(now.payType, payType),
  }),
  send: () =>
    callWallet('updateDealerWalletDeductionTotalStatus', {
      type: 3,
      payType,
      dealerId: ownDealerId(),
      dedId: billId,
      dtIdArray: [dtId],
    }),
})
