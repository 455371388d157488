import type { Change } from '@/common/records/action'
import { changedRecord, digest, unreadRecord, type ChangedRecord } from '@/common/records/recordChange'
import { callSales, type Fields } from '@/common/requests/backend'
import { sameCode } from '@/common/values/codes'
import { cutTo } from '@/common/values/numbers'
import { dataOf, listIn, networkText, type Maybe } from '@/common/requests/reply'
import { neededUserId } from '@/common/session/current'
import type { JointBattery, JointOrder, JointType } from './records'

/** Only the inner code 0 is a success: a reply with status 200 alone says nothing. */
async function callJoint<Body = unknown>(operation: string, fields: Fields) {
  const reply = await callSales<Body>(`jointPolicy/${operation}`, fields)
  return { ...reply, status: sameCode(reply.nested.code, 0) ? 200 : 500 }
}

interface JointQuestion {
  /** 1 to test, 5 tested. */
  jointStatus: string
  keyName: string
}

export async function readJointOrders(question: JointQuestion, page: number, limit: number) {
  const fields = { userId: neededUserId(), ...question, page, limit }
  const reply = await callJoint<{ list?: Maybe<JointOrder[]>; total?: Maybe<number | string> }>(
    'getJointPolicyOrderList',
    fields,
  )
  const body = dataOf(reply)
  return { rows: listIn(body?.list), total: body?.total }
}

export const readJointOrder = async (jointNo = '') =>
  dataOf(await callJoint<JointOrder>('getJointPolicyOrderInfo', { jointNo }))

interface DetectionFields extends Fields {
  jointId: unknown
  jointType: JointType | ''
  jointPolicyOrderGoodsJson: string
}

/** On what the entries of a test stand: the order as the user has seen it, and what the page has sent last. */
export interface TestBasis {
  seen?: string
  sent?: string
}

/** What was found out about an order's batteries, whichever comes first: by that one save is told from another. */
export const contentOf = ({ jointType, goodsList }: JointOrder) =>
  digest([
    jointType ?? '',
    listIn(goodsList)
      .map(goods => [
        String(goods.jointGoodsId),
        ...[goods.goodsVoltage, goods.goodsConductance].map(figure => cutTo(figure)),
        ...[goods.checkResult, goods.newGoodsBarcode, goods.goodAttachment, goods.remark].map(text => text ?? ''),
        sameCode(goods.isChange, 1),
      ])
      .sort(),
  ])

/** A test that was submitted is closed, whoever has done it, and what a colleague has saved is not written over unseen. */
function changeTest(
  operation: string,
  { jointNo }: JointOrder,
  fields: DetectionFields,
  basis: TestBasis,
  isSubmission: boolean,
): Change {
  const { jointType, jointPolicyOrderGoodsJson } = fields
  const content = contentOf({ jointType, goodsList: JSON.parse(jointPolicyOrderGoodsJson) as JointBattery[] })
  const record: ChangedRecord<{ isTested: boolean; content: string }> = changedRecord({
    name: `joint order ${jointNo}`,
    // The order tells what was entered, and the next save corrects it.
    entered: 'nothing',
    async read() {
      const order = await readJointOrder(jointNo)
      if (!order) return undefined
      const now = { isTested: sameCode(order.jointStatus, 5), content: contentOf(order) }
      if (now.content === basis.sent) basis.seen = now.content
      return now
    },
    get shown() {
      return { isTested: false, content: basis.seen }
    },
    isDone: now => isSubmission && now.isTested && now.content === content,
  })
  return {
    record,
    send() {
      const all = { ...fields, zdsOrFwsId: neededUserId() }
      basis.sent = content
      return callJoint(operation, all)
    },
  }
}

/** Saving the same twice does no harm. The service's path ends in a blank. */
export const saveDetection = (order: JointOrder, fields: DetectionFields, basis: TestBasis): Change => ({
  ...changeTest('saveJointPolicyOrder%20', order, fields, basis, false),
  maybeDone: networkText,
})

export const submitDetection = (order: JointOrder, fields: DetectionFields, basis: TestBasis): Change =>
  changeTest('checkJointPolicyOrder', order, fields, basis, true)

export const submitReport = (fields: Fields): Change => ({
  record: unreadRecord('new joint order'),
  send: () => callJoint('submitJointPolicyOrder', fields),
  maybeDone: '网络异常，可能已提报成功，请确认后再提交',
})
