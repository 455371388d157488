import { callSales } from '@/common/requests/backend'
import { dataOf, listIn } from '@/common/requests/reply'
import { sessionUser } from '@/common/session/current'
import { listFilter } from '../orders/calls'
import { currentViewer, isCreator } from '../orders/rules'
import { callRepairs, readRepairOrders } from '../repairs/calls'
import type { applicationFields, Tester } from './fields'

/** Who tests the user's batteries. */
export async function readTester() {
  const fields = { zdsUserId: sessionUser()?.userId ?? '' }
  return listIn(dataOf(await callSales<{ list?: Tester[] }>('repairOrder/getFWSList', fields, 'GET'))?.list)[0]
}

/** The number of the last order that the user has made; empty while there is none. */
export async function readNewestNo() {
  const viewer = currentViewer()
  const question = { orderNo: '', page: 1, limit: 10, ...listFilter('myOrder', viewer), orderStatus: '' }
  const { rows } = await readRepairOrders('getOrderList', question)
  return rows.find(order => isCreator(order, viewer))?.orderNo ?? ''
}

/** Saves the order, or hands it on to be tested or audited. */
export const sendApplication = (fields: ReturnType<typeof applicationFields>, submits: boolean) =>
  callRepairs(`repairOrder/${submits ? 'submitOrderInfo' : 'saveOrderInfo'}`, fields, text => text.includes('成功'))
