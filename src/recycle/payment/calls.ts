import { requests } from '@/common/requests/backend'
import { readMaster } from '@/common/trade/masterRecord'
import { exact } from '@/common/values/numbers'
import { payloadOf, rowsOf } from '@/common/requests/reply'
import { sessionUser } from '@/common/session/current'
import { companyId } from '@/common/session/recyclingAccount'
import { callOrders } from '../orders/calls'
import type { Figure, ReceivingOrder } from '../orders/records'

/** The payment mode of credit that is paid out to car owners, and so pays no seller. */
export const toCarOwner = '支付到车主'

/** A factory's credit line with the user's company. */
export interface CreditLineRow {
  recycleFactoryId?: string
  recycleFactoryName?: string
  availableQuota?: Figure
  /** Its payment mode. */
  reservedExt4?: string
}

/** A line that one unit has granted another. */
export interface CreditLineRecord {
  credit_id?: string
  /** The holder. */
  credit_user_id?: string
  credit_user_name?: string
  contact_name?: string
  contact_tel?: string
  areaAddress?: string
  /** The grantor, also where that is no factory. */
  recycle_factory_id?: string
  recycle_factory_name?: string
  credit_quota?: Figure
  available_quota?: Figure
  /** Includes what is to be repaid. */
  occupy_quota?: Figure
  /** Spent, and repaid of that. */
  will_added_quota?: Figure
  reserved_ext3?: Figure
  /** Waits for an invoice. */
  reserved_ext2?: Figure
  /** Its payment mode. */
  reserved_ext4?: string
}

const askFactoryLines = () =>
  requests.recycling<CreditLineRow[]>('baseWeb/queryUserCreditLineList', { creditUserId: companyId() }, { verb: 'GET' })

/** Decides whether an order goes out at once, so a refusal with an empty list is no "none". */
export const hasFactoryLines = async () => rowsOf(await askFactoryLines()).length > 0

/** The lines that can pay a seller. A list counts under any status; only a reply without one can be a refusal. */
export async function readFactoryLines() {
  const reply = await askFactoryLines()
  const lines = payloadOf(reply)
  return (Array.isArray(lines) ? lines : rowsOf(reply)).filter(({ reservedExt4 }) => reservedExt4 !== toCarOwner)
}

/** The user's `edMap`. A party of the recycling log-in has no master record. */
export async function readCreditSummary() {
  const userId = sessionUser()?.userId
  return userId ? (await readMaster(userId))?.edMap : undefined
}

/** The credit lines of a holder from a grantor. An empty id stands for every one. */
export const readLinesBetween = async (creditUserId: string, recycleFactoryId: string) =>
  rowsOf(await requests.recycling<CreditLineRecord[]>('userCreditLine/queryEDlist', { creditUserId, recycleFactoryId }))

export const toRepay = (line?: CreditLineRecord) => exact(line?.will_added_quota).minus(exact(line?.reserved_ext3))

export const readLastPayment = async (recordId: string) =>
  payloadOf(await callOrders<ReceivingOrder>('queryLastReceivingOrder', { recordId }))
