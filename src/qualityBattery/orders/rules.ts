import { isOneOf, isSet, sameCode } from '@/common/values/codes'
import { listIn } from '@/common/requests/reply'
import { sessionUser } from '@/common/session/current'
import type { SessionUser } from '@/common/session/records'
import { repairStates, type RepairListMode, type RepairOrder } from '../repairs/records'

/** Who looks at an order. */
export type Viewer = Partial<Pick<SessionUser, 'userId' | 'userType'>>

export const currentViewer = (): Viewer => sessionUser() ?? {}

export const modeOf = (type: string | undefined): RepairListMode =>
  type === 'orderTest' || type === 'orderAudit' ? type : 'myOrder'

export const isIn = (order: RepairOrder, ...states: (keyof typeof repairStates)[]) =>
  isOneOf(order.orderStatus, ...states.map(state => repairStates[state]))

export const isCreator = (order: RepairOrder, { userId }: Viewer) => sameCode(order.orderCreateUserId, userId)
export const isEngineer = ({ userType }: Viewer) => userType === 'FWGCS'

interface ListTab {
  title: string
  /** A state; "5" for a provider's orders that are not submitted, "7" for those the engineer has audited. */
  code: string
}

const all = { title: '全部', code: '' }
const toTest = { title: '待检测', code: '1' }
const toAudit = { title: '待审核', code: '2' }
const finished = { title: '已完成', code: '3' }

export function tabsOf(mode: RepairListMode, { userType }: Viewer): ListTab[] {
  if (mode === 'orderAudit')
    return [
      { title: '待我审核', code: '2' },
      { title: '我已审核', code: '7' },
    ]
  if (mode === 'orderTest') return [toTest, toAudit, finished]
  if (userType === 'FWS') return [all, { title: '未提交', code: '5' }, toAudit, finished]
  return [all, { title: '未提交', code: '0' }, toTest, toAudit, finished]
}

/** What the creator can do with an order in a list. */
export function rowAction(order: RepairOrder, mode: RepairListMode, viewer: Viewer): 'withdraw' | 'delete' | undefined {
  if (!isCreator(order, viewer)) return undefined
  if (isIn(order, 'draft', 'failed')) return 'delete'
  const waits =
    (order.orderCreateUserType === 'ZDS' && isIn(order, 'toTest')) ||
    (order.orderCreateUserType === 'FWS' && isIn(order, 'toAudit'))
  return waits && mode === 'myOrder' ? 'withdraw' : undefined
}

/** An order that can still be edited opens in the form. A shop only reads what its provider began for it. */
export const opensForm = (order: RepairOrder, mode: RepairListMode, viewer: Viewer) =>
  isIn(order, 'draft', 'failed') && mode !== 'orderAudit' && (viewer.userType !== 'ZDS' || isCreator(order, viewer))

/** A shop rates the provider that tested, everybody else the engineer who audited. */
export const ratedParty = ({ userType }: Viewer) => (userType === 'ZDS' ? 'FWS' : 'FWGCS')

export const ratingsFor = (order: RepairOrder, viewer: Viewer) =>
  isEngineer(viewer) ? [] : listIn(order.orderAppraiseList).filter(({ userType }) => userType === ratedParty(viewer))

export const canTest = (order: RepairOrder, { userType }: Viewer) => userType === 'FWS' && isIn(order, 'toTest')

/** What the foot of an order's page offers. form: its creator goes on with it in the form. */
export type Foot = 'rate' | 'test' | 'audit' | 'form' | 'back'

export function footOf(order: RepairOrder, mode: RepairListMode, viewer: Viewer): Foot {
  if (isIn(order, 'finished') && !isEngineer(viewer) && !ratingsFor(order, viewer).length) return 'rate'
  if (canTest(order, viewer)) return 'test'
  if (mode === 'orderAudit' && isIn(order, 'toAudit')) return 'audit'
  return isIn(order, 'draft') && isCreator(order, viewer) ? 'form' : 'back'
}

/** What the page of one battery takes: the provider's test, the engineer's correction of it, or nothing. */
export function entryOf(order: RepairOrder, mode: RepairListMode, viewer: Viewer): 'test' | 'correction' | undefined {
  if (isEngineer(viewer)) return isIn(order, 'toAudit') ? 'correction' : undefined
  return mode === 'orderTest' && canTest(order, viewer) ? 'test' : undefined
}

/** A provider's order names a shop only when it was made for one. */
export const isOnBehalf = (order: RepairOrder) =>
  order.orderCreateUserType === 'FWS' && isSet(order.orderZdsUserId) && Boolean(order.orderZdsUserName)

/** The audit's outcome above its remark. An order that waits for a second test was audited, too. */
export function auditText(order: RepairOrder) {
  if (isIn(order, 'finished')) return '审核通过'
  const failed = isIn(order, 'failed') || (isIn(order, 'toTest') && isSet(order.orderAuditServerId))
  return failed ? '审核不通过' : ''
}
