import { isOneOf, sameCode } from '@/common/values/codes'
import type { JobCaller } from '@/cloud/jobs/caller'
import type { FullJob } from '@/cloud/jobs/records'
import { isClosed, isHeld } from '@/cloud/jobs/states'

/** What a caller can do with a delivery job. */
export type DeliveryAction =
  'refuse' | 'transfer' | 'assign' | 'reassign' | 'callProvider' | 'callStaff' | 'start' | 'continue' | 'install'

interface OfferedAction {
  name: DeliveryAction
  /** The step that carries the job on. */
  main?: boolean
}

const offer = (name: DeliveryAction): OfferedAction => ({ name })
const main = (name: DeliveryAction): OfferedAction => ({ name, main: true })

/** The actions that a delivery job offers its caller, in the order of their buttons. */
export function deliveryActions(job: FullJob, caller: JobCaller): OfferedAction[] {
  const holder = job.tradeDistributeInfo ?? {}
  const { dStatus, dTransferStatus } = holder
  if (!caller.userId || isHeld(holder) || isClosed(job.orderInfo ?? {})) return []
  if (sameCode(dStatus, 65)) return [main('install')]

  const onTheWay = sameCode(dStatus, 60)
  if (caller.userType === 2) {
    if (onTheWay) return [main('continue'), offer('refuse')]
    return parseInt(dStatus ?? '') <= 50 ? [offer('refuse'), main('start')] : []
  }

  const { isSubProvider, dealerStatus } = caller
  const handed = sameCode(dTransferStatus, 1)
  const assigned = sameCode(dTransferStatus, 2)
  const isMine = sameCode(holder.dDistributeUserId, caller.userId)
  if (sameCode(dStatus, 0) || (sameCode(dStatus, 5) && dealerStatus !== '1'))
    return [offer('refuse'), ...(isSubProvider ? [] : [offer('transfer')]), main('assign')]

  if (sameCode(dStatus, 5)) {
    if (handed) return [...(isSubProvider ? [] : [offer('callProvider')]), offer('transfer')]
    if (!assigned) return []
    return isMine ? [offer('refuse'), main('start')] : [offer('callStaff'), offer('reassign')]
  }

  if (!isOneOf(dStatus, 10, 20, 30, 50, 60)) return []
  if (isMine && (handed || assigned)) return [offer('refuse'), main(onTheWay ? 'continue' : 'start')]
  if (assigned) return [offer('callStaff'), offer('reassign')]
  if (!handed) return []
  if (isSubProvider) return onTheWay ? [offer('callStaff')] : [offer('refuse'), offer('callStaff'), main('reassign')]
  return onTheWay ? [offer('callProvider')] : [offer('callProvider'), main('transfer')]
}
