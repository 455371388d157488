import { usePage } from '@/app/page'
import { stack } from '@/app/stack'
import { quietly } from '@/common/requests/quietly'
import { useRecord } from '@/common/records/record'
import { readHolder } from '@/cloud/jobs/calls'
import { picktab } from '@/cloud/jobs/picktab'

/**
 * How far the app goes back once a job was handed on: to the page that opened the choice, or to the third page of a
 * longer way. The pages of the log-in lie beneath the landing and don't count.
 */
export const pagesBack = (paths: string[]) =>
  Math.max(1, paths.filter(path => !path.startsWith('pages/login/')).length - 3)

/** For a page on which a job is handed on. */
export function useHandingOn(dId: string) {
  const { leave } = usePage()
  return {
    /** Who has the job so far: without that, a lost answer can't be looked up. */
    holder: useRecord(() => quietly(readHolder(dId))).data,
    handedOn() {
      picktab.set('2')
      leave(0, pagesBack(stack.map(({ path }) => path)))
    },
  }
}
