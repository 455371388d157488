import { timeText, type World } from '../practice'
import { dealerById, dealerIdOf, personById } from './people'
import { rescueOf, type Job } from './jobs'

const later = ['dDistributeTime', 'dArriveTime', 'dInstallTime', 'dInstallFinishTime'] as const

/** The job starts anew with whoever gets it. */
function hold({ detail }: Job, dStatus: string, dTransferStatus: string) {
  const info = detail.tradeDistributeInfo
  Object.assign(info, { dStatus, dTransferStatus, dDistributeUserId: '', dDistributeUserMobile: '', dAcceptTime: '' })
  for (const time of later) info[time] = ''
  return info
}

/** Hands a job to a sub-provider, which has yet to accept it. */
export function handOver(world: World, job: Job, dealerId: string) {
  const info = hold(job, '5', '1')
  info.dSubDealerId = dealerId
  info.subDealerContactMobile = dealerById(world, dealerId)?.record.userContactPhone
}

/** Gives a job to the person who will do it. A provider that gives it to its own staff takes it back from the shop. */
export function assign(world: World, job: Job, userId: string) {
  const person = personById(world, userId)
  const dealerId = dealerIdOf(person)
  const info = hold(job, '50', '2')
  info.dDistributeUserId = userId
  info.dDistributeUserMobile = person?.record.userContactPhone
  info.dAcceptTime = timeText()
  if (dealerId !== info.dSubDealerId) Object.assign(info, { dSubDealerId: '', subDealerContactMobile: '' })
  if (job.kind === 'rescue') rescueOf(job).rescueName = person?.record.userContactName
  else {
    const dealer = dealerById(world, dealerId)?.record
    job.detail.tradeOrderDistribution = { shopName: dealer?.userRecordName, shopPhone: dealer?.userContactPhone }
  }
}

/** A staff member gives a job back to its provider, where somebody else can take it. */
export function giveBack(job: Job, userId: string) {
  job.refusedBy.push(userId)
  const isHanded = Boolean(job.detail.tradeDistributeInfo.dSubDealerId)
  hold(job, isHanded ? '5' : '0', isHanded ? '1' : '')
}
