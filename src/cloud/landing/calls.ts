import { requests } from '@/common/requests/backend'
import { dataOf } from '@/common/requests/reply'
import { jobCaller } from '@/cloud/jobs/caller'
import { callJobs } from '@/cloud/jobs/calls'

/** How many jobs of each kind are open. */
export interface DistributeCounters {
  c_peisong?: string | number
}

export async function readCounters() {
  const { dealerId, userId, user_type: userType } = jobCaller()
  return dataOf(await callJobs<DistributeCounters>('queryDistributeTotalNumByCategory', { dealerId, userId, userType }))
}

/** The user's push messages no longer come to this phone. */
export const unregisterPush = (userId: string) =>
  requests.recycling('appUserService/updateUserCfg', { userId, userType: 'sfa' })
