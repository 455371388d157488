import { computed, ref } from 'vue'
import { usePage } from '@/app/page'
import { showToast } from '@/app/ui'
import { useAction } from '../records/action'
import { requests } from '../requests/backend'
import { isMobile } from '../values/pasted'
import { accepted, Refusal, type Reply } from '../requests/reply'

type SmsCodeType =
  | 'vlm_verifyCode_login'
  | 'battery_login'
  | 'battery_register'
  | 'battery_forget_password'
  | 'battery_bindNewPassWord'
  | 'battery_verifyCode_review'
  | 'wx_openId'

/** Asks another backend than the recycling one for a code. */
type SmsRequest = (mobile: string) => Promise<Reply>

/** What is wrong with a mobile number, or nothing. */
export function phoneProblem(phone: string) {
  if (!phone) return '请输入手机号'
  if (phone.length < 11) return '手机号必须是11位'
  return isMobile(phone) ? '' : '请输入正确的手机号'
}

interface SmsOptions {
  /** What is wrong with the number, or nothing. */
  check?(mobile: string): string
  /** Shows a complaint or a refusal in place of the toast; the empty text withdraws it. */
  tell?(message: string): void
  /**
   * The recycling chain's countdown from "60s", which runs on while the user reads the message. It begins with the
   * accepted reply, or at once whatever the reply says.
   */
  minute?: 'accepted' | 'atOnce'
  /** The first number of the countdown, where it is not the usual one. */
  from?: number
  /** With this many seconds left it can be tapped again. */
  freeAt?: number
}

/** "获取验证码": sends a code and counts down; without `minute`, a page that comes back may ask again at once. */
export function useSmsCode(
  type: SmsCodeType | SmsRequest,
  { check = phoneProblem, tell, minute, from, freeAt = 0 }: SmsOptions = {},
) {
  const { page, onShow, onHide, onClose } = usePage()
  const countDown = ref(0)
  const unit = ref('')
  const action = useAction()
  let timer: ReturnType<typeof setInterval> | undefined

  function reset() {
    clearInterval(timer)
    countDown.value = 0
  }
  if (!minute) {
    onShow(reset)
    onHide(() => clearInterval(timer))
  }
  onClose(() => clearInterval(timer))

  function count(firstUnit?: string) {
    const usual = minute ? 's' : '秒'
    clearInterval(timer)
    countDown.value = from ?? (minute ? 60 : 59)
    unit.value = firstUnit ?? usual
    timer = setInterval(() => {
      unit.value = usual
      if (--countDown.value <= freeAt) reset()
    }, 1000)
  }

  /** @param firstUnit stands behind the number for the first second */
  async function ask(mobile: string, firstUnit?: string) {
    const problem = check(mobile)
    if (problem) return (tell ?? showToast)(problem)
    if (countDown.value || action.running.value) return
    tell?.('')
    if (minute === 'atOnce') count(firstUnit)
    await action.read({
      async load() {
        const request =
          typeof type === 'function' ? type(mobile) : requests.recycling('loginService/getVerifyCode', { type, mobile })
        const reply = await request
        if (!accepted(reply)) throw new Refusal(reply)
      },
      refused: tell && (({ message }) => tell(message)),
      then() {
        // No countdown outlives its page.
        if (minute ? minute === 'accepted' : page.shown) count(firstUnit)
      },
    })
  }

  return {
    text: computed(() => (countDown.value ? countDown.value + unit.value : '获取验证码')),
    countDown,
    asking: action.running,
    ask,
    reset,
  }
}

export type SmsCode = ReturnType<typeof useSmsCode>
