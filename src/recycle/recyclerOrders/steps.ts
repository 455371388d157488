import { showToast } from '@/app/ui'
import { useAction, type Change } from '@/common/records/action'
import { pause } from '@/common/navigation/pause'

/**
 * Takes a step of an order. The buttons stay shut through the second in which its success is read.
 *
 * @param leaves the page ends with the step
 */
export function useOrderStep(leaves = false) {
  const action = useAction()

  const take = (change: Change, success: string, then: () => void) =>
    action.run({
      ...change,
      overlay: '提交中',
      leaves,
      async then() {
        showToast(success, { mask: true, duration: 1000 })
        await pause(1000)
        then()
      },
    })

  return { take, running: action.running }
}
