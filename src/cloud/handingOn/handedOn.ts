import { usePage } from '@/app/page'
import { quietly } from '@/common/requests/quietly'
import { useRecord } from '@/common/records/record'
import { readHolder } from '@/cloud/jobs/calls'
import { picktab } from '@/cloud/jobs/picktab'

/** For a page on which a job is handed on. */
export function useHandingOn(dId: string) {
  const { leave } = usePage()
  return {
    /** Who has the job so far: without that, a lost answer can't be looked up. */
    holder: useRecord(() => quietly(readHolder(dId))).data,
    handedOn() {
      picktab.set('2')
      leave()
    },
  }
}
