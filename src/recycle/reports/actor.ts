import { globalData } from '@/app/globalData'
import { roleOf, sessionUser } from '@/common/session/current'
import {
  isTransferPoint,
  ownCompanyId,
  ownUserId,
  recyclingPlatform,
  recyclingUserId,
} from '@/common/session/recyclingAccount'
import type { Id } from './records'

// Who reports, and for whom. `type` is the page's query parameter.

export const supplierType = 'FWSFQBB'
export const managerType = 'YWJLFQBB'
export const factoryType = 'HSGC-YG'

const session = () => globalData.loginReply

/** In lists and forms, any other value is a supplier's. */
export const filesAsManager = (type?: string) => type === managerType

/** The account choice opens the hub with the account's user type, so the session's role counts too. */
export const actsForFactory = (type?: string) => type === factoryType || roleOf(session()) === factoryType

/** A factory employee has no recycling account. What the query names holds, else the session. */
export const factoryActor = (query: { factoryId?: string; userId?: string } = {}) => ({
  factoryId: query.factoryId || sessionUser()?.wxOpenId || '',
  userId: query.userId || globalData.factoryUserId || sessionUser()?.userId || '',
  factoryName: globalData.factoryName || sessionUser()?.pRecordName || '',
})

/** The platform code under which orders are filed and listed. */
export const recordPlatform = (type?: string) => (filesAsManager(type) ? 'SCZX' : recyclingPlatform())

/** The manager in charge of a supplier; empty texts without one. */
export function managerInCharge() {
  const { user_id, user_nick_name } = session()?.ywjlMap || {}
  return { id: user_id ?? '', name: user_nick_name ?? '' }
}

/** The head fields of a new order that tell who files it. A supplier may have no manager. */
export function filerFields(type: string | undefined, pickedSupplierId: Id | undefined) {
  const user = sessionUser()
  const asManager = filesAsManager(type)
  const manager = asManager ? { id: user?.userId || ownUserId(), name: user?.realName ?? '' } : managerInCharge()
  return {
    bbApplyId: ownUserId(),
    bbApplyPlatform: recyclingPlatform(),
    bbRecordPlatform: recordPlatform(type),
    bbApplyName: String((asManager ? globalData.recyclingAccount?.realName : user?.nickName) ?? ''),
    bbRecordId: asManager ? (pickedSupplierId ?? '') : ownCompanyId(),
    bbManagerId: manager.id,
    bbManagerName: manager.name,
  }
}

/** Whose suppliers are listed and added: a transfer point's belong to its company, all others to the user. */
export const supplierOwner = () => ({
  managerId:
    (isTransferPoint() ? globalData.recyclingAccount?.userCompanyId : sessionUser()?.userId) ?? recyclingUserId(),
  sysPlatform: roleOf(session()) || recyclingPlatform(),
})

/** The same owner in the fields of a change. */
export const supplierOwnerId = () => (isTransferPoint() ? ownCompanyId() : sessionUser()?.userId || ownUserId())
