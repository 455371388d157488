import type { Change } from '@/common/records/action'
import { unreadRecord, type ChangedRecord } from '@/common/records/recordChange'
import { callSales, type Fields } from '@/common/requests/backend'
import { sameCode } from '@/common/values/codes'
import { dataOf, listIn, networkText, type Maybe } from '@/common/requests/reply'
import { neededUserId } from '@/common/session/current'
import type { JointPolicyOrder, JointType } from './records'

/** Only the inner code 0 is a success: a reply with status 200 alone says nothing. */
async function callJoint<Body = unknown>(operation: string, fields: Fields) {
  const reply = await callSales<Body>(`jointPolicy/${operation}`, fields)
  return { ...reply, status: sameCode(reply.nested.code, 0) ? 200 : 500 }
}

export interface JointQuestion {
  /** 1 to test, 5 tested. */
  jointStatus: string
  keyName: string
}

export async function readJointOrders(question: JointQuestion, page: number, limit: number) {
  const fields = { userId: neededUserId(), ...question, page, limit }
  const reply = await callJoint<{ list?: Maybe<JointPolicyOrder[]>; total?: Maybe<number | string> }>(
    'getJointPolicyOrderList',
    fields,
  )
  const body = dataOf(reply)
  return { rows: listIn(body?.list), total: body?.total }
}

export const readJointOrder = async (jointNo = '') =>
  dataOf(await callJoint<JointPolicyOrder>('getJointPolicyOrderInfo', { jointNo }))

export interface DetectionFields extends Fields {
  jointId: unknown
  jointType: JointType | ''
  jointPolicyOrderGoodsJson: string
}

const withServer = (fields: DetectionFields) => ({ ...fields, zdsOrFwsId: neededUserId() })

/** A test that was submitted is closed, whoever has done it. */
const openTest = ({ jointNo }: JointPolicyOrder, isSubmission: boolean): ChangedRecord<{ isTested: boolean }> => ({
  name: `joint order ${jointNo}`,
  async read() {
    const order = await readJointOrder(jointNo)
    return order && { isTested: sameCode(order.jointStatus, 5) }
  },
  shown: { isTested: false },
  isDone: ({ isTested }) => isSubmission && isTested,
})

/** Saving the same twice does no harm. The service's path ends in a blank. */
export const saveDetection = (order: JointPolicyOrder, fields: DetectionFields): Change => ({
  record: openTest(order, false),
  send: () => callJoint('saveJointPolicyOrder%20', withServer(fields)),
  maybeDone: networkText,
})

export const submitDetection = (order: JointPolicyOrder, fields: DetectionFields): Change => ({
  record: { ...openTest(order, true), unseen: fields },
  send: () => callJoint('checkJointPolicyOrder', withServer(fields)),
})

export const submitReport = (fields: Fields): Change => ({
  record: unreadRecord('new joint order'),
  send: () => callJoint('submitJointPolicyOrder', fields),
  maybeDone: '网络异常，可能已提报成功，请确认后再提交',
})
