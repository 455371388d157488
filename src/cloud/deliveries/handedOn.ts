import { globalData } from '@/app/globalData'
import { usePage } from '@/app/page'
import { stack } from '@/app/stack'

/**
 * How far the app goes back once a job was handed on: to the page that opened the choice, or to the third page of a
 * longer way. The pages of the log-in lie beneath the landing and don't count.
 */
export const pagesBack = (paths: string[]) =>
  Math.max(1, paths.filter(path => !path.startsWith('pages/login/')).length - 3)

/** Ends a page on which a job was handed on. */
export function useHandedOn() {
  const { leave } = usePage()
  return () => {
    globalData.picktab = '2'
    leave(0, pagesBack(stack.map(({ path }) => path)))
  }
}
