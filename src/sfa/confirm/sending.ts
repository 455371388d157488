import { computed, ref } from 'vue'
import { usePage } from '@/app/page'
import { showToast } from '@/app/ui'
import { showRefusal, useAction, type Change } from '@/common/records/action'
import { earlierText, forgetTries } from '@/common/records/recordChange'
import { accepted, payloadOf, type Reply } from '@/common/requests/reply'
import { onSessionEnd, sameSession } from '@/common/session/current'
import { NetworkError } from '@/platform/http'

const patience = 5000

/** By the names of their records: whether one of the tries that are still on their way has made its order. */
const underway = new Map<string, Promise<boolean>>()
onSessionEnd(() => underway.clear())

function follow(name: string, request: Promise<Reply>) {
  const made = Promise.all([underway.get(name), request.then(accepted, () => false)]).then(all => all.some(Boolean))
  underway.set(name, made)
  void made.then(() => underway.get(name) === made && underway.delete(name))
}

interface Told<Placed> {
  /** What was made, as soon as it is known: that can be after the success. */
  made?(placed: Placed): unknown
  /** After the success, once. */
  then(): unknown
  /** Reads anew what the form shows. */
  reload?(): unknown
  /** Leads to the orders, where only they show what has become of an earlier try. */
  changed?(): unknown
}

/**
 * The way of an order form to the backend. After five seconds its button opens again, but a success that comes later
 * still counts, and ends whatever the form is waiting for by then: "重新提交" must never follow "提交成功".
 */
export function useOrderSending<Placed>({ made, then, reload, changed }: Told<Placed>) {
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

  function answeredLate(reply: Reply<Placed>, { record }: Change<Placed>) {
    if (accepted(reply)) {
      if (record) forgetTries(record)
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
    async run(change: Change<Placed>, found?: () => Placed | undefined) {
      const name = String(change.record?.name ?? '')
      const steps = { overlay: '订单提交中~' }
      const earlier = name && underway.get(name)
      if (earlier) {
        let isMade = false
        // Without an answer in time the record has to tell.
        const load = () => inTime(earlier).catch(() => false)
        await action.read({ ...steps, load, then: made => void (isMade = made) })
        // What was edited since has not gone out.
        if (isMade) showToast(earlierText)
        if (isMade || isPlaced.value) return false
      }
      function send(now?: unknown) {
        const request = change.send(now)
        if (name) follow(name, request)
        return Promise.race([inTime(request, reply => answeredLate(reply, change)), late])
      }
      return action.run({
        ...change,
        ...steps,
        ...(name && { isUnderway: () => underway.has(name) || change.isUnderway?.() === true }),
        send,
        // A late success may have come during a question.
        before: async (now?: unknown) => !isPlaced.value && change.before?.(now),
        maybeDone: '请检查网络状况后重新提交',
        leaves: true,
        changed,
        then: order => placed(order ?? found?.()),
      })
    },
  }
}
