import { usePage } from '@/app/page'
import { useRecord } from '@/common/records/record'
import { quietly } from '@/common/requests/quietly'
import { readHolder } from '@/cloud/jobs/calls'
import { nextTab } from '@/cloud/jobs/nextTab'

/** For a page on which a job is handed on. */
export function useHandingOn(jobId: string) {
  const { leave } = usePage()
  return {
    /** Who has the job so far. */
    holder: useRecord(() => quietly(readHolder(jobId))).data,
    /** The job itself stands on the page below: when it has changed, the way leads back to it. */
    changed: () => leave(),
    handedOn() {
      nextTab.set('2')
      leave()
    },
  }
}
