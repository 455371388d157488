import { callOrderServer, type OrderServerCall } from '@/common/requests/backend'
import { anyDataOf, rowsOf } from '@/common/requests/reply'
import { ownAccount } from '@/cloud/wallet/dealer'
import type { SecondaryMerchantFigures } from './merchants'
import type { AssessmentBill, AssessmentReport } from './records'
import type { RuleBook } from './rules'

const callWallet = <Data>(optCode: string, fields?: OrderServerCall) =>
  callOrderServer<Data>('dealer.wallet.service', optCode, fields)

export async function readAssessments(): Promise<AssessmentBill[]> {
  const { d_id: dealerId } = ownAccount()
  return dealerId ? rowsOf(await callWallet<AssessmentBill[]>('findSettlementByDealerId', { dealerId })) : []
}

/** The figures of a bill; a record without any while there are none. */
export async function readReport(billId: string): Promise<AssessmentReport | undefined> {
  const { d_id: dealerId } = ownAccount()
  if (!dealerId) return undefined
  const reply = await callWallet<AssessmentReport[]>('findDealerWalletReportDataList', {
    settlementId: billId,
    dealerId,
  })
  return rowsOf(reply)[0] ?? {}
}

/** What the secondary merchants did in the cycle of a bill. */
export async function readMerchants(billId: string, cycle: string): Promise<SecondaryMerchantFigures | undefined> {
  const { d_id: dealerId } = ownAccount()
  if (!dealerId) return undefined
  const fields = { dealerId, ID: billId, cycle }
  return anyDataOf(await callWallet<SecondaryMerchantFigures>('queryTerminalStatisticsByDealerId', fields)) ?? {}
}

/** The rules for online orders, then those for key accounts. */
export const readRules = async () => rowsOf(await callWallet<RuleBook[]>('findOrderExamine'))
