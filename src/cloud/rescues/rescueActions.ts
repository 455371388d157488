import { serverTime } from '@/common/values/dates'
import { isOneOf, sameCode } from '@/common/values/codes'
import type { JobCaller } from '@/cloud/jobs/caller'
import type { ListedJob, JobHolder } from '@/cloud/jobs/records'
import { isHeld } from '@/cloud/jobs/states'

/** What a caller can do with a rescue, and how its button reads. */
const rescueActionTexts = {
  refuse: '拒绝救援',
  cancel: '取消救援',
  transfer: '转给终端商',
  assign: '自己救援',
  /** To another shop, or to another person. */
  transferAnew: '重新指派',
  assignAnew: '重新指派',
  callShop: '联系终端商',
  callRescuer: '联系救援人员',
  start: '开始救援',
  arrive: '已达到',
  work: '救援',
  changeBattery: '换电',
  open: '查看详情',
}
export type RescueAction = keyof typeof rescueActionTexts

/** The steps that carry a rescue on stand out; the others are steps aside. */
const mainSteps: RescueAction[] = ['assign', 'start', 'arrive', 'work', 'changeBattery']

export const rescueButton = (action: RescueAction, inList: boolean) => ({
  text: inList && action === 'assign' ? '自己配送' : rescueActionTexts[action],
  look: mainSteps.includes(action) ? undefined : ('grey' as const),
})

export interface RescueRow extends ListedJob {
  /** The battery may still be changed after a jump start. */
  isShow?: boolean
}

/** A battery change after a jump start is open for 31 days from the order. */
export const canChangeBattery = ({ orderAddTime }: ListedJob, now = Date.now()) =>
  Math.floor(now / 1000) - Math.floor(serverTime(orderAddTime) / 1000) < 2678400

function providerActions(job: JobHolder, { userId, dealerStatus, isSubProvider }: JobCaller): RescueAction[] {
  const { dStatus, dTransferStatus } = job
  const isMine = sameCode(job.dDistributeUserId, userId)
  const handed = sameCode(dTransferStatus, 1)
  const assigned = sameCode(dTransferStatus, 2)

  if (sameCode(dStatus, 5) && dealerStatus === '1') {
    if (handed) return isSubProvider ? ['transferAnew'] : ['callShop', 'transferAnew']
    if (!assigned) return []
    return isMine ? ['refuse', 'start'] : ['callRescuer', 'assignAnew']
  }
  if (isOneOf(dStatus, 0, 5)) return isSubProvider ? ['refuse', 'assign'] : ['refuse', 'transfer', 'assign']

  if (!isOneOf(dStatus, 10, 20, 30, 50, 60) || !(handed || assigned)) return []
  const onTheWay = sameCode(dStatus, 60)
  if (isMine) return onTheWay ? ['cancel', 'arrive'] : ['refuse', 'start']
  if (assigned) return ['callRescuer', 'assignAnew']
  if (isSubProvider) return onTheWay ? ['callRescuer'] : ['refuse', 'callRescuer', 'assignAnew']
  return onTheWay ? ['callShop'] : ['callShop', 'transferAnew']
}

function staffActions({ dStatus }: JobHolder, inList: boolean): RescueAction[] {
  if (sameCode(dStatus, 60)) return inList ? ['cancel', 'arrive'] : ['arrive', 'cancel']
  return parseInt(dStatus ?? '') <= 50 ? ['refuse', 'start'] : []
}

/** After the arrival a row of the list offers the work to the rescuer, and to the provider a call. */
function laterActions(job: RescueRow | JobHolder, { userId, userType, isSubProvider }: JobCaller): RescueAction[] {
  const { dStatus, dTransferStatus } = job
  if (sameCode(dStatus, 80)) {
    const changes = 'isShow' in job && job.isShow && isOneOf(job.completeType, 1, 2)
    return changes ? ['changeBattery', 'open'] : ['open']
  }
  if (sameCode(job.dDistributeUserId, userId)) return ['work']
  if (userType === 2 || !isOneOf(dTransferStatus, 1, 2)) return []
  return [sameCode(dTransferStatus, 1) && !isSubProvider ? 'callShop' : 'callRescuer']
}

/** The actions that a rescue offers its caller, in the order of their buttons: on a row of the list, or on its page. */
export function rescueActions(job: RescueRow | JobHolder, caller: JobCaller, inList: boolean): RescueAction[] {
  if (isHeld(job)) return []
  if (isOneOf(job.dStatus, 65, 80)) {
    if (inList) return laterActions(job, caller)
    return sameCode(job.dStatus, 65) ? ['work'] : []
  }
  return caller.userType === 2 ? staffActions(job, inList) : providerActions(job, caller)
}
