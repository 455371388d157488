import { md5 } from 'js-md5'
import { ref } from 'vue'
import { markField } from '@/app/markField'
import { isMobile } from '@/common/values/pasted'
import { checkOf, type Check } from '@/common/forms/checks'
import type { Refusal } from '@/common/requests/reply'
import type { RecycleLoginForm } from './records'

/** A password as it travels; the typed text never leaves its page. */
export const digestOf = (password: string) => md5(password).toUpperCase()

/** The rules for a new password, with the page's words for each. */
export const passwordChecks = (password: string, texts: { characters: string; digitsOnly: string }): Check[] => [
  [!/^[0-9A-Za-z]{6,20}$/.test(password), texts.characters],
  [/^\d+$/.test(password), texts.digitsOnly],
]

/** What is wrong with a number that is to be bound to an account, or nothing. */
export const mobileProblem = (mobile: string) => (isMobile(mobile) ? '' : '请输入正确手机号')

/** What a log-in is tried with: the secret is an SMS code to the mobile number, or the account's password. */
interface LoginEntries {
  isByCode: boolean
  username: string
  secret: string
}

/** The backend judges the number itself. */
export const loginChecks = ({ isByCode, username, secret }: LoginEntries): Check[] => [
  [!username, isByCode ? '请输入手机号' : '请输入账号'],
  [!secret, isByCode ? '请输入验证码' : '请输入密码'],
]

export const loginFormOf = ({ isByCode, username, secret }: LoginEntries): RecycleLoginForm =>
  isByCode
    ? { username, landingType: '3', checkCode: secret }
    : { username, landingType: '2', password: digestOf(secret) }

/** What is wrong with a number that a log-in code is asked for, or nothing. */
export const loginMobileProblem = (mobile: string) =>
  !mobile ? '请输入手机号' : isMobile(mobile) ? '' : '请输入正确的手机号'

export const registrationChecks = (mobile: string, password: string): Check[] => [
  checkOf(mobileProblem(mobile)),
  ...passwordChecks(password, { characters: '密码请输入6-20位数字字母组合', digitsOnly: '密码不能全为数字' }),
]

export const resetChecks = (code: string, password: string): Check[] => [
  [!code, '请输入验证码'],
  ...passwordChecks(password, { characters: '密码请输入6-20位数字或字母', digitsOnly: '密码不能全为数字' }),
]

/** The red line of `AccountForm`: the account pages tell checks and refusals there instead of in a toast. */
export function useMessageLine() {
  const messageText = ref('')
  const tell = (message = '') => void (messageText.value = message)
  return {
    messageText,
    /** Also an option of `useSmsCode`. Without a text it empties the line. */
    tell,
    /** A step of `action.run` and `action.read`. */
    refused: ({ message }: Refusal) => tell(message),
    /** Shows the first problem, and marks its field; without one it empties the line and gives true. */
    passes(checks: Check[]) {
      const [, message, field = message] = checks.find(([wrong]) => wrong) ?? []
      tell(message)
      if (field) void markField(field)
      return !message
    },
  }
}
