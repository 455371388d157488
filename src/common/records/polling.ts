import { useWhileShown } from '@/app/page'
import { pause } from '../navigation/pause'
import { isExpected } from '../requests/failure'
import { Refusal } from '../requests/reply'

/** What takes longer holds up the next request no more; its answer still counts. */
const patience = 5000

/**
 * Asks again and again while the page is on the screen, first one `interval` after each show. The interval counts from
 * the last answer, so that requests don't pile up on a slow network. A read that was lost says nothing.
 *
 * @param ask throws when the read was refused or lost, as `dataOf` does
 * @param refused without it a refusal says nothing either
 */
export function usePolling(ask: () => Promise<unknown>, interval: number, refused?: (refusal: Refusal) => unknown) {
  useWhileShown(() => {
    let timer = setTimeout(poll, interval)
    let stopped = false
    async function poll() {
      try {
        await Promise.race([ask(), pause(patience)])
      } catch (error) {
        if (!isExpected(error)) console.error(error)
        if (error instanceof Refusal && !stopped) refused?.(error)
      }
      if (!stopped) timer = setTimeout(poll, interval)
    }
    return () => {
      stopped = true
      clearTimeout(timer)
    }
  })
}
