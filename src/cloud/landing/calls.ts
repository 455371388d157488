import { requests } from '@/common/requests/backend'
import { dataOf } from '@/common/requests/reply'
import { jobCaller } from '@/cloud/jobs/caller'
import { callJobs } from '@/cloud/jobs/calls'

/** How many jobs of each kind are open. */
interface JobCounters {
  c_peisong?: string | number
}

export async function readCounters() {
  const { dealerId, userId, accountType: userType } = jobCaller()
  return dataOf(await callJobs<JobCounters>('queryDistributeTotalNumByCategory', { dealerId, userId, userType }))
}

/** The user's push messages no longer come to this phone. */
export const unregisterPush = (userId: string) =>
  requests.recycling('appUserService/updateUserCfg', { userId, userType: 'sfa' })
