import { showToast } from '@/app/ui'
import type { Check } from '@/common/forms/checks'
import { pause } from '@/common/navigation/pause'
import { passwordChecks } from '@/recycle/login/accountForm'

interface PasswordForm {
  oldPassword: string
  newPassword: string
  confirmation: string
}

export const passwordChangeChecks = ({ oldPassword, newPassword, confirmation }: PasswordForm): Check[] => [
  [!oldPassword, '请输入旧密码'],
  [!newPassword, '请输入新密码'],
  [!confirmation, '请确认新密码'],
  ...passwordChecks(newPassword, { characters: '新密码需为6-20位数字字母组合', digitsOnly: '新密码不能全为数字' }),
  [confirmation !== newPassword, '两次新密码输入不一致'],
]

/** The session ends after this, so nobody may walk off with it in the meantime. */
export function tellChanged() {
  showToast('修改成功', { duration: 2000, mask: true })
  return pause(2000)
}
