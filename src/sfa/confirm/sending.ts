import { computed, ref } from 'vue'
import { usePage } from '@/app/page'
import { showToast } from '@/app/ui'
import { showRefusal, useAction, type Change } from '@/common/records/action'
import { accepted, payloadOf, type Reply } from '@/common/requests/reply'
import { sameSession } from '@/common/session/current'
import { NetworkError } from '@/platform/http'

const patience = 5000

interface Told<Placed> {
  /** What was made, as soon as it is known: that can be after the success. */
  made?(placed: Placed): unknown
  /** After the success, once. */
  then(): unknown
  /** Reads anew what the form shows. */
  reload?(): unknown
}

/**
 * The way of an order form to the backend. After five seconds its button opens again, but a success that comes later
 * still counts, and ends whatever the form is waiting for by then: "重新提交" must never follow "提交成功".
 */
export function useOrderSending<Placed>({ made, then, reload }: Told<Placed>) {
  const { page } = usePage()
  const action = useAction(reload)
  const isPlaced = ref(false)
  let tellLate!: (reply: Reply<Placed>) => void
  const late = new Promise<Reply<Placed>>(resolve => (tellLate = resolve))

  /** A look-up and a late answer may both bring the news. */
  function placed(order?: Placed) {
    if (order !== undefined) made?.(order)
    if (isPlaced.value) return
    isPlaced.value = page.finished = true
    showToast('提交成功', { mask: true })
    then()
  }

  function answeredLate(reply: Reply<Placed>) {
    if (accepted(reply)) {
      placed(payloadOf(reply))
      tellLate(reply)
    } else if (!isPlaced.value) showRefusal(reply)
  }

  /** Then the answer counts as lost. */
  function inTime<Answer>(request: Promise<Answer>, tooLate?: (answer: Answer) => unknown) {
    const current = sameSession()
    return new Promise<Answer>((resolve, reject) => {
      let isLate = false
      const timer = setTimeout(() => {
        isLate = true
        reject(new NetworkError('no answer in time'))
      }, patience)
      void request
        .then(answer => (isLate ? current() && tooLate?.(answer) : resolve(answer)), reject)
        .finally(() => clearTimeout(timer))
    })
  }

  return {
    isBusy: computed(() => action.running.value || isPlaced.value),
    /** For the reads of the change's record; nothing when a late success makes them idle. */
    look: <Answer>(read: Promise<Answer>) => Promise.race([inTime(read), late.then(() => undefined)]),
    /** @param found what a look-up has found of the order */
    run(change: Change<Placed>, found?: () => Placed | undefined) {
      const send = (now?: unknown) => Promise.race([inTime(change.send(now), answeredLate), late])
      return action.run({
        ...change,
        send,
        maybeDone: '请检查网络状况后重新提交',
        overlay: '订单提交中~',
        leaves: true,
        then: order => placed(order ?? found?.()),
      })
    },
  }
}
