import { computed, toRefs } from 'vue'
import { usePage } from '@/app/page'
import { showDialog } from '@/app/ui'
import { useKept } from '@/common/forms/draft'
import { useAction } from '@/common/records/action'
import { useRecord } from '@/common/records/record'
import { awardPoints, readQuestions } from './calls'
import { optionsOf, quizRules, type QuizRule } from './quiz'

interface Question {
  text?: string
  /** The letter of the right option. */
  answer?: string
  options: ReturnType<typeof optionsOf>
}

const tell = (text: string) => showDialog({ title: '提示', text, showCancel: false })

/**
 * One way through the questions. In a hall a wrong answer ends it, and the last right one is rewarded; without a rule
 * it is practice.
 */
export function useAttempt(limit: string, ruleId: QuizRule | undefined) {
  const { leave } = usePage()
  const opened = Date.now()
  /** Other questions come each time, so a reload goes on with these: it neither loses the answers nor undoes a wrong one. */
  const attempt = useKept('attempt', {
    questions: [] as Question[],
    /** From 0. */
    at: 0,
    /** The letters that were tapped, by question. */
    chosen: {} as Record<number, string>,
  })
  const { at, chosen } = toRefs(attempt)
  const record = useRecord(async () => {
    if (!attempt.questions.length) {
      const questions = await readQuestions(limit, ruleId && String(ruleId))
      attempt.questions = questions.slice(0, Number(limit)).map(question => ({
        text: question.q_data,
        answer: question.q_answer?.trim(),
        options: optionsOf(question),
      }))
    }
    return attempt.questions.length ? attempt.questions : undefined
  })

  const question = computed(() => record.data.value?.[at.value])
  const choice = computed(() => chosen.value[at.value])
  const isLast = computed(() => at.value + 1 === record.data.value?.length)

  function choose(option: string) {
    if (choice.value === undefined) chosen.value = { ...chosen.value, [at.value]: option }
  }

  async function end(text: string) {
    await tell(text)
    leave()
  }

  /** Whether the way goes on: always in practice. */
  async function passes() {
    if (!ruleId) return true
    if (choice.value === undefined) await tell('此题还未作答')
    else if (choice.value === question.value?.answer) return true
    else await end('非常遗憾，答题错误，敬请关注下次活动！')
    return false
  }

  async function next() {
    if (await passes()) at.value++
  }

  const { run, running } = useAction()
  async function finish() {
    if (!(await passes())) return
    if (!ruleId) return leave()
    await run({
      ...awardPoints(String(ruleId), opened),
      overlay: '提交中',
      leaves: true,
      then(_, reply) {
        // The server's own words stand beside the usual place.
        const { data } = (reply ?? {}) as { data?: unknown }
        return end(data ? String(data) : `恭喜您，答题成功，获得${quizRules[ruleId].points}积分！`)
      },
      refused: ({ message }) => end(message),
    })
  }

  return { record, at, question, choice, isLast, choose, next, finish, running }
}
