import { globalData } from '@/app/globalData'
import { needed } from '@/common/requests/failure'
import { sameCode } from '@/common/values/codes'
import { actingUserId } from '@/common/session/roles'
import { ownDealerId, ownUserId } from '../cart/buyer'
import type { SfaOrderRecord } from './records'

/** Every action on an order names the sales account, and the person who is at work for it. */
export const actingIds = () => ({ userId: needed(ownUserId()), operationId: actingUserId() })

export const isOwnDelivery = (order: Pick<SfaOrderRecord, 'supperId'>) => sameCode(order.supperId, ownDealerId())

/** A manager's own user record stands in place of a recycling account. */
export const managerId = () => globalData.recyclingAccount?.userId ?? ''
