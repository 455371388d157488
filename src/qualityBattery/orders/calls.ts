import type { Change } from '@/common/records/action'
import { changedRecord, digest, type ChangedRecord } from '@/common/records/recordChange'
import { callSales, type Fields } from '@/common/requests/backend'
import { isSet, sameCode } from '@/common/values/codes'
import { isKnown } from '@/common/values/figures'
import { dataOf, listIn, messageOf, type Reply } from '@/common/requests/reply'
import { neededUserId, sessionUser } from '@/common/session/current'
import { callRepairs, linesField, readRepairOrder, readRepairOrders } from '../repairs/calls'
import {
  codeOf,
  repairStates,
  type RepairAppraisal,
  type RepairListMode,
  type RepairOrder,
  type UnsentTest,
} from '../repairs/records'
import { holds, mergedLines, replaceSeen, storedTest, testedLines } from './lines'
import { currentViewer, isIn, ratedParty, type Viewer } from './rules'
import type { Unsent } from './unsent'

/** What the backend says of a success; nothing when a look-up has shown it. */
export const successText = (reply: Reply | undefined, text: string) => (reply && messageOf(reply)) || text

/** Whose orders a list asks for. */
export function listFilter(mode: RepairListMode, { userId = '', userType }: Viewer) {
  const own = (applies: boolean) => (applies ? userId : '')
  return {
    orderCreateUserId: own(userType !== 'ZDS' && mode === 'myOrder'),
    orderZdsUserId: own(userType === 'ZDS'),
    orderCheckSupplierId: own(userType === 'FWS'),
    orderAuditServerId: own(mode === 'orderAudit'),
  }
}

interface ListQuestion {
  /** The search text. */
  orderNo: string
  orderStatus: string
}

/** What waits for the engineer has a list of its own, for all engineers. */
export function readOrders(mode: RepairListMode, question: ListQuestion, page: number, limit: number) {
  const { orderNo, orderStatus } = question
  if (mode === 'orderAudit' && orderStatus === '2')
    return readRepairOrders('fwGcsGetUnAuditOrderList', { orderNo, page, limit, orderAuditServerId: neededUserId() })
  // Without an id it would be everybody's.
  const filter = listFilter(mode, { ...currentViewer(), userId: neededUserId() })
  return readRepairOrders('getOrderList', { orderNo, page, limit, ...filter, orderStatus })
}

/**
 * What an order holds, in whatever order it comes: while somebody looks at it, it may be withdrawn and come back with
 * other batteries.
 */
const contentOf = ({ goodsList }: RepairOrder) => ({
  batteries: digest(listIn(goodsList).map(codeOf).sort()),
  tests: digest(
    listIn(goodsList)
      .map(line => [codeOf(line), ...Object.values(storedTest(line))])
      .sort(),
  ),
})

interface Step {
  /** What the user has entered for it, as far as `isDone` does not compare it. */
  entered?: ChangedRecord['entered']
  /** The tests that go out with it. */
  tests?: UnsentTest[]
  /** What else the user decided on, beside the order's state. */
  seen?: Partial<ReturnType<typeof contentOf>>
  /** What is sent, from the order as just read: nothing of a colleague's is put back. */
  fieldsOf(now: RepairOrder): Fields
  /** Whether the order shows this very step. */
  isDone(now: RepairOrder): boolean
}

/** Takes an order on. */
function step(
  order: RepairOrder,
  path: string,
  { entered = 'nothing', tests = [], seen, fieldsOf, isDone }: Step,
): Change {
  const { orderNo, orderStatus } = order
  let latest = order
  return {
    record: changedRecord({
      name: `repair order ${orderNo}`,
      entered,
      async read() {
        const now = await readRepairOrder(orderNo)
        latest = now ?? latest
        return now && { orderStatus: now.orderStatus, ...contentOf(now), replacesSeen: replaceSeen(now, tests, order) }
      },
      shown: { orderStatus, ...seen, replacesSeen: true },
      isDone: () => isDone(latest),
    }),
    send: () => callRepairs(`repairOrder/${path}`, { orderNo, ...fieldsOf(latest) }),
  }
}

export const withdrawOrder = (order: RepairOrder) =>
  step(order, 'withDrawOrder', {
    fieldsOf: () => ({ userId: neededUserId(), userName: sessionUser()?.recordName }),
    isDone: now => isIn(now, 'draft'),
  })

export const deleteOrder = ({ orderNo, orderStatus }: RepairOrder): Change => ({
  record: changedRecord({
    name: `repair order ${orderNo}`,
    entered: 'nothing',
    async read() {
      const { rows, total } = await readOrders('myOrder', { orderNo, orderStatus: '' }, 1, 10)
      const order = rows.find(row => sameCode(row.orderNo, orderNo))
      // A reply without a list proves nothing.
      if (!order && !isKnown(total)) return undefined
      return { orderStatus: order ? order.orderStatus : 'deleted' }
    },
    shown: { orderStatus },
    isDone: now => now.orderStatus === 'deleted',
  }),
  send: () =>
    callRepairs('repairOrder/deleteOrderInfo', {
      orderNo,
      userId: neededUserId(),
      userName: sessionUser()?.realName,
    }),
})

/** Sends the tests of a provider, with those that the order holds already. */
const sendTests = (order: RepairOrder, path: string, tests: UnsentTest[], isDone: Step['isDone']) =>
  step(order, path, {
    tests,
    seen: { batteries: contentOf(order).batteries },
    fieldsOf: now => ({
      orderCheckSupplierId: neededUserId(),
      orderCheckSupplierName: sessionUser()?.realName,
      orderGoodsJson: linesField(testedLines(now, tests)),
    }),
    isDone: now => holds(now, tests) && isDone(now),
  })

export const saveTest = (order: RepairOrder, { lines }: Unsent) => sendTests(order, 'editOrderGoods', lines, () => true)

export const submitTest = (order: RepairOrder, { lines }: Unsent) =>
  sendTests(order, 'checkOrderGoods', lines, now => isIn(now, 'toAudit', 'finished'))

/**
 * A shop's order that fails goes back to its provider's test, any other to its creator.
 *
 * @param reason without one the order passes
 */
export function auditOrder(order: RepairOrder, { lines, isRecovery }: Unsent, reason = '') {
  const failed = order.orderCreateUserType === 'ZDS' ? repairStates.toTest : repairStates.failed
  const orderStatus = reason ? failed : repairStates.finished
  return step(order, 'auditOrderInfo', {
    entered: { lines, isRecovery },
    tests: lines,
    seen: contentOf(order),
    fieldsOf: now => ({
      orderAuditServerId: neededUserId(),
      orderAuditServerName: sessionUser()?.realName,
      orderStatus,
      orderAuditRemark: reason,
      orderGoodsJson: linesField(mergedLines(now, lines)),
      isRecovery: isRecovery ?? now.isRecovery ?? '',
    }),
    isDone: now =>
      sameCode(now.orderStatus, orderStatus) &&
      sameCode(now.orderAuditServerId, sessionUser()?.userId) &&
      (now.orderAuditRemark ?? '') === reason,
  })
}

type RatedPoint = Pick<RepairAppraisal, 'typeId' | 'typeName'>

/** What can be rated; each point once. */
export async function readPoints() {
  const userType = ratedParty(currentViewer())
  const reply = await callSales<{ list?: RatedPoint[] }>('repairOrder/getAppraiseTypeList', { userType }, 'GET')
  const points = listIn(dataOf(reply)?.list).filter(({ typeId }) => isSet(typeId))
  return [...new Map(points.map(point => [String(point.typeId), point])).values()]
}

interface Rating {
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
  let rows: RepairAppraisal[] = []
  const isStored = ({ typeId, appraiseStar }: RepairAppraisal) =>
    rows.some(row => sameCode(row.typeId, typeId) && sameCode(row.appraiseStar, appraiseStar))
  return {
    record: changedRecord({
      name: `rating of repair order ${orderNo}`,
      // The rating shows the rest.
      entered: { photos },
      async read() {
        const order = await readRepairOrder(orderNo)
        rows = listIn(order?.orderAppraiseList).filter(row => row.userType === userType)
        return order && { isRated: rows.length > 0 }
      },
      shown: { isRated: false },
      isDone: () => sent.every(isStored) && (rows[0]?.appraiseContent ?? '') === content,
    }),
    // Only this text tells that the rating was taken.
    send: () => callRepairs('repairOrder/saveOrderAppraiseResult', fields, text => text === '保存成功'),
  }
}
