import { showDialog, showLoading } from '@/app/ui'

/**
 * Asks whether the app may restart with its new version. From the "yes" on nothing can be begun any more: the restart
 * would cut it off. Gives what ends that, for a restart that fails.
 */
export async function agreeToRestart() {
  const isAgreed = await showDialog({ title: '更新提示', text: '新版本已经准备好，是否重启应用？' })
  return isAgreed ? showLoading('正在重启') : undefined
}
