import { callSales } from '@/common/requests/backend'
import { dataOf, listIn } from '@/common/requests/reply'
import { neededUserId } from '@/common/session/current'
import { readOrders } from '../orders/calls'
import { currentViewer, isCreator } from '../orders/rules'
import { callRepairs } from '../repairs/calls'
import type { applicationFields, Tester } from './fields'

/** Who tests the user's batteries. */
export async function readTester() {
  const fields = { zdsUserId: neededUserId() }
  return listIn(dataOf(await callSales<{ list?: Tester[] }>('repairOrder/getFWSList', fields, 'GET'))?.list)[0]
}

/** The number of the last order that the user has made; empty while there is none. */
export async function readNewestNo() {
  const { rows } = await readOrders('myOrder', { orderNo: '', orderStatus: '' }, 1, 10)
  return rows.find(order => isCreator(order, currentViewer()))?.orderNo ?? ''
}

/** Saves the order, or hands it on to be tested or audited. */
export const sendApplication = (fields: ReturnType<typeof applicationFields>, submits: boolean) =>
  callRepairs(`repairOrder/${submits ? 'submitOrderInfo' : 'saveOrderInfo'}`, fields, text => text.includes('成功'))
