import { showToast } from '@/app/ui'
import { useAction, type Change } from '@/common/records/action'
import { pause } from '@/common/navigation/pause'

interface StepOptions {
  /** Reads anew what the page shows. */
  reload(): unknown
  /** Closes the pop-up: the order is no longer what the user decided on. */
  changed(): void
  /** The page ends with the step. */
  leaves?: boolean
}

/** Takes a step of an order. The buttons stay shut through the second in which its success is read. */
export function useOrderStep({ reload, changed, leaves }: StepOptions) {
  const action = useAction(reload)

  const take = (change: Change, success: string, then: () => void) =>
    action.run({
      ...change,
      overlay: '提交中',
      changed,
      leaves,
      async then() {
        showToast(success, { mask: true, duration: 1000 })
        await pause(1000)
        then()
      },
    })

  return { take, running: action.running }
}
