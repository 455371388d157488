import { callOrderServer, type Fields } from '@/common/requests/backend'
import { dataOf, listIn, rowsOf, type Maybe } from '@/common/requests/reply'
import { ownAccount } from '@/cloud/wallet/dealer'
import type { DeliveryBill, StatementRow, OffsetBillRow, UnsettledTotals } from './records'

export async function readStatements(): Promise<StatementRow[]> {
  const { d_id: dealerId } = ownAccount()
  if (!dealerId) return []
  const reply = await callOrderServer<{ dataKey?: Maybe<StatementRow[]> }>('order.base.service', 'queryHhDzdList', {
    dId: dealerId,
  })
  return listIn(dataOf(reply)?.dataKey)
}

export async function readOffsetBills(): Promise<OffsetBillRow[]> {
  const { d_dealer_code: ncDealerCode } = ownAccount()
  if (!ncDealerCode) return []
  return rowsOf(
    await callOrderServer<OffsetBillRow[]>('dealer.wallet.service', 'queryStrikeBalanceList', { ncDealerCode }),
  )
}

const callProvider = <Data>(optCode: string, dealerId: string, fields: Fields) =>
  callOrderServer<Data>('settleAccount.dealer.service', optCode, fields, dealerId)

export async function readUnsettled(): Promise<UnsettledTotals | undefined> {
  const { d_id: dealerId } = ownAccount()
  if (!dealerId) return undefined
  const fields = { dealerId, finishNoSettlement: 3, hasSettlement: 'pswcwjs' }
  return dataOf(await callProvider<UnsettledTotals>('queryTotalInfoCountPs', dealerId, fields))
}

export async function readDeliveryBills(): Promise<DeliveryBill[]> {
  const { d_id: dealerId } = ownAccount()
  if (!dealerId) return []
  return rowsOf(
    await callProvider<DeliveryBill[]>('queryDealerWalletDeductionPs', dealerId, { dId: dealerId, deductionType: '2' }),
  )
}
