import { computed, ref } from 'vue'
import { usePage } from '@/app/page'
import { showToast } from '@/app/ui'
import { useAction } from './action'
import { requests } from './backend'
import { validateTel } from './appUtils'

export type SmsCodeType =
  | 'vlm_verifyCode_login'
  | 'battery_login'
  | 'battery_register'
  | 'battery_forget_password'
  | 'battery_bindNewPassWord'
  | 'battery_verifyCode_review'
  | 'wx_openId'

/** What is wrong with a mobile number, or nothing. */
export function phoneProblem(phone: string) {
  if (!phone) return '请输入手机号'
  if (phone.length < 11) return '手机号必须是11位'
  return validateTel(phone) ? '' : '请输入正确的手机号'
}

/** "获取验证码": sends a code and counts down; a page that comes back to the screen may ask again at once. */
export function useSmsCode(type: SmsCodeType) {
  const { page, onShow, onHide, onClose } = usePage()
  const countDown = ref(0)
  const action = useAction()
  let timer: ReturnType<typeof setInterval> | undefined

  function reset() {
    clearInterval(timer)
    countDown.value = 0
  }
  onShow(reset)
  onHide(() => clearInterval(timer))
  onClose(() => clearInterval(timer))

  async function ask(mobile: string) {
    const problem = phoneProblem(mobile)
    if (problem) return showToast(problem)
    if (countDown.value) return
    await action.run({
      send: () => requests.doPostRecycle('loginService/getVerifyCode', { type, mobile }),
      then() {
        // No countdown outlives its page.
        if (!page.shown) return
        clearInterval(timer)
        countDown.value = 59
        timer = setInterval(() => {
          if (--countDown.value <= 0) reset()
        }, 1000)
      },
    })
  }

  return {
    text: computed(() => (countDown.value ? `${countDown.value}秒` : '获取验证码')),
    countDown,
    asking: action.running,
    ask,
  }
}
