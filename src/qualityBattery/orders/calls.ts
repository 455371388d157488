import type { Change } from '@/common/records/action'
import { callSales, type Fields } from '@/common/requests/backend'
import { isSet, sameCode } from '@/common/values/codes'
import { dataOf, listIn, messageOf, type Reply } from '@/common/requests/reply'
import { sessionUser } from '@/common/session/current'
import { neededUserId } from '@/common/session/current'
import { callRepairs, readRepairOrder, readRepairOrders } from '../repairs/calls'
import {
  repairStates,
  type RepairAppraisal,
  type RepairListMode,
  type RepairOrder,
  type RepairOrderLine,
} from '../repairs/records'
import { holds } from './lines'
import { currentViewer, isIn, ratedParty, type Viewer } from './rules'

/** What the backend says of a success; nothing when a look-up has shown it. */
export const successText = (reply: Reply | undefined, text: string) => (reply && messageOf(reply)) || text

const ownId = () => sessionUser()?.userId ?? ''

/** Whose orders a list asks for. */
export function listFilter(mode: RepairListMode, { userId = '', userType }: Viewer) {
  const own = (holds: boolean) => (holds ? userId : '')
  return {
    orderCreateUserId: own(userType !== 'ZDS' && mode === 'myOrder'),
    orderZdsUserId: own(userType === 'ZDS'),
    orderCheckSupplierId: own(userType === 'FWS'),
    orderAuditServerId: own(mode === 'orderAudit'),
  }
}

export interface ListQuestion {
  /** The search text. */
  orderNo: string
  orderStatus: string
}

/** What waits for the engineer has a list of its own, for all engineers. */
export function readOrders(mode: RepairListMode, question: ListQuestion, page: number, limit: number) {
  const { orderNo, orderStatus } = question
  if (mode === 'orderAudit' && orderStatus === '2')
    return readRepairOrders('fwGcsGetUnAuditOrderList', { orderNo, page, limit, orderAuditServerId: ownId() })
  return readRepairOrders('getOrderList', {
    orderNo,
    page,
    limit,
    ...listFilter(mode, currentViewer()),
    orderStatus,
  })
}

/**
 * A change to an order, with what the order looks like once it is made.
 *
 * @param actor the field that names the user
 */
const step = (path: string, orderNo: string, actor: string, fields: Fields, shows: (order: RepairOrder) => boolean) =>
  ({
    key: [path, orderNo, fields],
    send: () => callSales(`repairOrder/${path}`, { orderNo, [actor]: neededUserId(), ...fields }),
    async isDone() {
      const order = await readRepairOrder(orderNo)
      return order !== undefined && shows(order)
    },
  }) satisfies Change

export const withdrawOrder = (orderNo: string) =>
  step('withDrawOrder', orderNo, 'userId', { userName: sessionUser()?.recordName }, order => isIn(order, 'draft'))

export function deleteOrder(orderNo: string): Change {
  return {
    key: ['deleteOrderInfo', orderNo],
    send: () =>
      callSales('repairOrder/deleteOrderInfo', { orderNo, userId: neededUserId(), userName: sessionUser()?.realName }),
    async isDone() {
      const { rows, total } = await readRepairOrders('getOrderList', {
        orderNo,
        page: 1,
        limit: 10,
        orderCreateUserId: ownId(),
        orderZdsUserId: '',
        orderCheckSupplierId: '',
        orderAuditServerId: '',
        orderStatus: '',
      })
      // A reply without a list proves nothing.
      return total != null && total !== '' && !rows.some(row => sameCode(row.orderNo, orderNo))
    },
  }
}

/** What only the backend knows of a battery does not go back to it. */
const looked = ['ckCustomer', 'ckTime', 'scZBK']
const linesField = (lines: RepairOrderLine[]) =>
  JSON.stringify(lines, (name, value) => (looked.includes(name) ? undefined : value))

const test = (path: string, lines: RepairOrderLine[], order: RepairOrder, shows: (order: RepairOrder) => boolean) =>
  step(
    path,
    order.orderNo,
    'orderCheckSupplierId',
    { orderCheckSupplierName: sessionUser()?.realName, orderGoodsJson: linesField(lines) },
    now => shows(now) && holds(now, lines),
  )

export const saveTest = (order: RepairOrder, lines: RepairOrderLine[]): Change => ({
  ...test('editOrderGoods', lines, order, () => true),
  heldBefore: holds(order, lines),
})

export const submitTest = (order: RepairOrder, lines: RepairOrderLine[]) =>
  test('checkOrderGoods', lines, order, now => isIn(now, 'toAudit', 'finished'))

interface Audit {
  lines: RepairOrderLine[]
  isRecovery: unknown
  /** Without one the order passes. */
  reason?: string
}

/** A shop's order that fails goes back to its provider's test, any other to its creator. */
export function auditOrder(order: RepairOrder, { lines, isRecovery, reason = '' }: Audit) {
  const failed = order.orderCreateUserType === 'ZDS' ? repairStates.toTest : repairStates.failed
  const orderStatus = reason ? failed : repairStates.finished
  return step(
    'auditOrderInfo',
    order.orderNo,
    'orderAuditServerId',
    {
      orderAuditServerName: sessionUser()?.realName,
      orderStatus,
      orderAuditRemark: reason,
      orderGoodsJson: linesField(lines),
      isRecovery: isRecovery ?? '',
    },
    now =>
      sameCode(now.orderStatus, orderStatus) &&
      sameCode(now.orderAuditServerId, ownId()) &&
      (now.orderAuditRemark ?? '') === reason,
  )
}

export type RatedPoint = Pick<RepairAppraisal, 'typeId' | 'typeName'>

/** What can be rated; each point once. */
export async function readPoints() {
  const userType = ratedParty(currentViewer())
  const reply = await callSales<{ list?: RatedPoint[] }>('repairOrder/getAppraiseTypeList', { userType }, 'GET')
  const points = listIn(dataOf(reply)?.list).filter(({ typeId }) => isSet(typeId))
  return [...new Map(points.map(point => [String(point.typeId), point])).values()]
}

export interface Rating {
  points: RatedPoint[]
  /** By the point's id. */
  stars: Record<string, number>
  content: string
  photos: (string | number)[]
}

const isWhole = ({ typeId }: RatedPoint) => /^(0|[1-9]\d*)$/.test(String(typeId))

/** The order in which points are checked and sent: by their number, then those without one. */
export const inOrder = (points: RatedPoint[]) => [
  ...points.filter(isWhole).sort((one, other) => Number(one.typeId) - Number(other.typeId)),
  ...points.filter(point => !isWhole(point)),
]

export function rateOrder(orderNo: string, { points, stars, content, photos }: Rating): Change {
  const userType = ratedParty(currentViewer())
  const sent = inOrder(points).map(({ typeId }) => ({ typeId, appraiseStar: stars[String(typeId)] }))
  const fields = {
    orderNo,
    appraiseStars: sent.map(row => row.appraiseStar).join(),
    appraiseTypeIds: sent.map(row => row.typeId).join(),
    appraiseContent: content,
    appraiseAttachment: photos.join(),
    userType,
  }
  return {
    key: ['saveOrderAppraiseResult', fields],
    // Only this text tells that the rating was taken.
    send: () => callRepairs('repairOrder/saveOrderAppraiseResult', fields, text => text === '保存成功'),
    async isDone() {
      const rows = listIn((await readRepairOrder(orderNo))?.orderAppraiseList).filter(row => row.userType === userType)
      const isStored = ({ typeId, appraiseStar }: RepairAppraisal) =>
        rows.some(row => sameCode(row.typeId, typeId) && sameCode(row.appraiseStar, appraiseStar))
      return rows.length > 0 && sent.every(isStored) && (rows[0].appraiseContent ?? '') === content
    },
  }
}
