import type { Change } from '@/common/records/action'
import { callSales, type Fields } from '@/common/requests/backend'
import { sameCode } from '@/common/values/codes'
import { dataOf, listIn, type Maybe } from '@/common/requests/reply'
import { sessionUser } from '@/common/session/current'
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
  const fields = { userId: sessionUser()?.userId, ...question, page, limit }
  const body = dataOf(
    await callSales<{ list?: Maybe<JointPolicyOrder[]>; total?: Maybe<number | string> }>(
      'jointPolicy/getJointPolicyOrderList',
      fields,
    ),
  )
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

/** Saving the same twice does no harm. The service's path ends in a blank. */
export const saveDetection = (fields: DetectionFields): Change => ({
  send: () => callJoint('saveJointPolicyOrder%20', withServer(fields)),
})

export function submitDetection({ jointNo, jointStatus }: JointPolicyOrder, fields: DetectionFields): Change {
  const isTested = (order?: JointPolicyOrder) => sameCode(order?.jointStatus, 5)
  return {
    key: ['checkJointPolicyOrder', fields],
    send: () => callJoint('checkJointPolicyOrder', withServer(fields)),
    isDone: async () => isTested(await readJointOrder(jointNo)),
    heldBefore: isTested({ jointStatus }),
  }
}

export const submitReport = (fields: Fields): Change => ({
  send: () => callJoint('submitJointPolicyOrder', fields),
  maybeDone: '网络异常，可能已提报成功，请确认后再提交',
})
