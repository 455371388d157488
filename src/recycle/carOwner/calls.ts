/*
 * Reads and changes the records behind a purchase from a car owner: the order is created together
 * with a payment record, which the car owner then claims. The reads unwrap replies into rows or a
 * single record. createPurchase and payClaim send nothing themselves; they return a Change for an
 * action to run, and its before step has to finish ahead of send.
 */
import { globalData } from '@/app/globalData'
import { accountsOf } from '@/common/session/current'
import type { Change } from '@/common/records/action'
import { changedRecord } from '@/common/records/recordChange'
import { requests } from '@/common/requests/backend'
import { isSet, sameCode } from '@/common/values/codes'
import { orderIn } from '@/common/records/lostOrder'
import { cutTo, exact } from '@/common/values/numbers'
import { dataOf, rowsOf } from '@/common/requests/reply'
import type { CreditLineChoice } from '@/recycle/carOwner/creditLines'
import { companyId, ownCompanyId } from '@/common/session/recyclingAccount'
import { callOrders } from '../orders/calls'
import type { Figure, RecordInvoice } from '../orders/records'
import type { GoodsType, PurchaseEntry } from './rules'

export const readPurchaseTypes = async () => rowsOf(await callOrders<GoodsType[]>('queryGoodTypeList', {}))

/**
 * Takes the first row; undefined when there is none.
 */
export const readFactoryInvoice = async (recordId: string) =>
  rowsOf(await requests.recycling<RecordInvoice[]>('userCreditLine/queryFactoryInvoice', { recordId })).at(0)

interface CreatedPurchase {
  /** The picture of the claim code. */
  imgId?: Figure
  outId?: Figure
}

/** The order and its payment record, which the car owner then claims. */
export function createPurchase(entry: PurchaseEntry, line: CreditLineChoice): Change<CreatedPurchase> {
  // Cut once, so that the total sent and the unit price derived from it rest on the same figure.
  const totalPrice = cutTo(entry.amount)
  // Built when the Change is created, so later edits of the entry do not reach it. A weight of
  // 1250 goes out as 1.25, and a total of 300 for 4 pieces gives a payCityPrice of 75. The count
  // is a divisor and must be above zero by now. An empty remark or an unset fwsId leaves its key
  // out altogether.
  const fields = {
    goodsType: entry.type?.type_name,
    goodsCount: entry.count,
    goodsWeigth: exact(entry.weight).div(1000).toNumber(),
    totalPrice,
    ...(entry.remark && { outRemark: entry.remark }),
    payCityPrice: exact(totalPrice).div(entry.count).toNumber(),
    buyRecordId: companyId(),
    jzzydRecordId: line.jzzydId,
    gcRecordId: line.gcId,
    ...(isSet(line.fwsId) && { fwsRecordId: line.fwsId }),
  }
  return {
    ...orderIn('bought'),
    // The returned id is dropped; the one in the request was already read through companyId.
    before: async () => void ownCompanyId(),
    send: () => callOrders('addOutOrderByCZ', fields),
  }
}

/** A purchase's payment record, as the car owner may see it. */
export interface ClaimState {
  amount?: Figure
  order_status?: Figure
}

/**
 * A claim is paid by moving its record from open to paid; useClaim has a text for paid and for
 * cancelled.
 */
export const claimStatus = { open: 1, paid: 3, cancelled: -1 }

/**
 * useClaim also polls this every 1000 ms and keeps its last state when nothing comes back.
 */
export const readClaim = async (id: string) =>
  dataOf(await requests.recycling<ClaimState>('outOrderWebController/queryFPdata', { id }))

/** @param readOpenId waited for; when it throws, nothing goes out */
export function payClaim(outOrderId: string, readOpenId: () => Promise<string>): Change {
  // Carries the id from before to send. The request's fields are built only when send runs, so it
  // sees the value set by then; it may still be empty.
  let wxOpenId = ''
  return {
    record: changedRecord({
      name: `claim of ${outOrderId}`,
      entered: 'nothing',
      // Without an order id no request is made and there is no record. Otherwise only the status
      // is handed on, the same single field that shown holds.
      async read() {
        const claim = outOrderId ? await readClaim(outOrderId) : undefined
        return claim && { order_status: claim.order_status }
      },
      shown: { order_status: claimStatus.open },
      isDone: now => sameCode(now.order_status, claimStatus.paid),
    }),
    before: async () => void (wxOpenId = await readOpenId()),
    send: () => callOrders('payAmountCZ', { outOrderId, wxOpenId }),
  }
}

export async function readCreditLines() {
  // Without a battery account this is undefined, and the query is still made.
  const creditUserId = accountsOf(globalData.loginReply).battery?.userCompanyId
  return rowsOf(await requests.recycling<CreditLineChoice[]>('userCreditLine/querySQAmountList', { creditUserId }))
}
