import { computed, getCurrentScope, onScopeDispose, ref } from 'vue'
import { showDialog, showLoading, showToast, type DialogOptions } from '@/app/ui'
import { NetworkError } from '@/platform/http'
import { accepted, messageOf, type BackendReply, type OrderServerReply } from './backend'

type Reply = Partial<BackendReply> | OrderServerReply

export const networkText = '网络异常'
const brokenText = '服务异常，请稍后再试'

/** Tells why a backend refused; some refuse without a word. */
export const showRefusal = (reply: Reply, options?: { mask: boolean }) =>
  showToast(messageOf(reply) || brokenText, options)

export interface ActionSteps<Answer> {
  /** Asked first; "no" ends the action. */
  ask?: string | DialogOptions
  /** The overlay's text while the answer is awaited; without it there is no overlay. */
  overlay?: string
  /** May settle with nothing: then the action ends quietly, as after a cancelled choice. */
  send(): Promise<Answer | undefined>
  /** After a success. */
  then?(answer: Answer): unknown
  /** After a refusal, instead of the toast with the backend's message. */
  refused?(answer: Answer): unknown
  /**
   * For a change whose answer was lost: reads the record anew and tells whether it was done all the same.
   * If so, the action goes on with `then`.
   */
  wasDone?(): Promise<Answer | false | undefined>
  /** The page leaves after a success: it takes no second action in the meantime. */
  leaves?: boolean
}

/**
 * What stands behind nearly every button: ask, shut the button, show the overlay, send, tell, go on.
 * One action runs at a time. However a request ends, the overlay closes and the button opens again.
 */
export function useAction() {
  const running = ref(false)
  let alive = true
  if (getCurrentScope()) onScopeDispose(() => (alive = false))

  /** Gives true after a success. */
  async function run<Answer extends Reply>(steps: ActionSteps<Answer>): Promise<boolean> {
    if (running.value) return false
    running.value = true
    let stays = true
    let close: (() => void) | undefined
    try {
      if (steps.ask && !(await showDialog(steps.ask))) return false
      close = steps.overlay === undefined ? undefined : showLoading(steps.overlay)
      let answer: Answer | undefined
      try {
        answer = await steps.send()
      } catch (error) {
        if (!(error instanceof NetworkError)) throw error
        answer = (await steps.wasDone?.().catch(() => undefined)) || undefined
        if (!answer) {
          close?.()
          showToast(networkText)
          return false
        }
      }
      close?.()
      if (!answer || !alive) return false
      if (!accepted(answer)) {
        if (steps.refused) await steps.refused(answer)
        else showRefusal(answer)
        return false
      }
      await steps.then?.(answer)
      stays = !steps.leaves
      return true
    } catch (error) {
      // An answer that the page can't read must not look like a tap that was missed.
      if (!(error instanceof NetworkError)) showToast(brokenText)
      throw error
    } finally {
      close?.()
      if (stays) running.value = false
    }
  }

  return { running: computed(() => running.value), run }
}

export type Action = ReturnType<typeof useAction>
