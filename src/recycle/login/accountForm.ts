import { md5 } from 'js-md5'
import { ref } from 'vue'
import { validateTel } from '@/common/navigation/appUtils'
import { problemOf, type Check } from '@/common/forms/checks'
import type { Refusal } from '@/common/requests/reply'

/** A password as it travels; the typed text never leaves its page. */
export const digestOf = (password: string) => md5(password).toUpperCase()

/** The rules for a new password, with the page's words for each. */
export const passwordChecks = (password: string, texts: { characters: string; digitsOnly: string }): Check[] => [
  [!/^[0-9A-Za-z]{6,20}$/.test(password), texts.characters],
  [/^\d+$/.test(password), texts.digitsOnly],
]

/** What is wrong with a number that is to be bound to an account, or nothing. */
export const mobileProblem = (mobile: string) => (validateTel(mobile) ? '' : '请输入正确手机号')

/** The red line of `AccountForm`: the account pages tell checks and refusals there instead of in a toast. */
export function useMessageLine() {
  const messagetxt = ref('')
  const tell = (message = '') => void (messagetxt.value = message)
  return {
    messagetxt,
    /** Also an option of `useSmsCode`. Without a text it empties the line. */
    tell,
    /** A step of `action.run` and `action.read`. */
    refused: ({ message }: Refusal) => tell(message),
    /** Shows the first problem; without one it empties the line and gives true. */
    passes(checks: Check[]) {
      tell(problemOf(checks))
      return !messagetxt.value
    },
  }
}
