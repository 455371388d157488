import { usePage } from '@/app/page'
import { useKeptValue } from '@/common/forms/draft'
import { quietly } from '@/common/requests/quietly'
import { readHolder } from '@/cloud/jobs/calls'
import { nextTab } from '@/cloud/jobs/nextTab'
import type { JobHolder } from '@/cloud/jobs/records'

/** For a page on which a job is handed on. */
export function useHandingOn(jobId: string) {
  const { leave } = usePage()
  /** Who had the job when the page opened: after a reload a colleague may have handed it on. */
  const holder = useKeptValue<JobHolder | undefined>('holder', undefined)
  if (!holder.value) void quietly(readHolder(jobId)).then(job => (holder.value = job))

  return {
    holder,
    /** The job itself stands on the page below: when it has changed, the way leads back to it. */
    changed: () => leave(),
    handedOn() {
      nextTab.set('2')
      leave()
    },
  }
}
