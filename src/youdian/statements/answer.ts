import { ref } from 'vue'
import { showToast } from '@/app/ui'
import { useAction } from '@/common/records/action'
import { answerEntry } from './calls'

/** Confirms entries of a statement and returns them with a reason, in the name of the shop. */
export function useAnswer({ leaves, then }: { leaves?: boolean; then(): unknown }) {
  const action = useAction()
  const asksWhy = ref(false)
  const reason = ref('')
  let returned: string | number = ''

  const answer = (id: string | number, unpassReason?: string) =>
    action.run({
      ...answerEntry(id, unpassReason),
      overlay: '提交中',
      leaves,
      then() {
        showToast('操作成功')
        asksWhy.value = false
        reason.value = ''
        return then()
      },
    })

  return {
    running: action.running,
    asksWhy,
    reason,
    confirm: (id: string | number) => answer(id),
    /** Asks for the reason first. */
    sendBack(id: string | number) {
      returned = id
      asksWhy.value = true
    },
    /** The reason was given. */
    explained: () => answer(returned, reason.value),
  }
}
