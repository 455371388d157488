import { sameSession } from '@/common/session/current'
import { NetworkError } from '@/platform/http'

export const slowAnswerText = '请检查网络状况后重新提交'

const patience = 5000

/** An order form waits five seconds; then the answer counts as lost. One that still comes goes to `late`. */
export function unlessSlow<Answer>(request: Promise<Answer>, late?: (answer: Answer) => unknown) {
  const current = sameSession()
  return new Promise<Answer>((resolve, reject) => {
    let isLate = false
    const timer = setTimeout(() => {
      isLate = true
      reject(new NetworkError('no answer in time'))
    }, patience)
    void request
      .then(answer => (isLate ? current() && late?.(answer) : resolve(answer)), reject)
      .finally(() => clearTimeout(timer))
  })
}

/** A late success ends whatever the form is waiting for by then: "重新提交" must never follow "提交成功". */
export function lateSuccess<Answer>() {
  let tell!: (answer: Answer) => void
  const came = new Promise<Answer>(resolve => (tell = resolve))
  return { came, tell }
}
