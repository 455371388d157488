import { globalData } from '@/app/globalData'
import { restartAt } from '@/app/stack'
import { showDialog } from '@/app/ui'
import { getPushClientId, onPushTap } from '@/platform/push'
import { storage } from '@/platform/storage'
import { getSystemInfo } from '@/platform/system'
import { watchUpdates } from '@/platform/update'
import { keepHandOver } from './handOver'

const titleBarHeight = 40

function measureBars() {
  const { statusBarHeight, fontSizeSetting } = getSystemInfo()
  const navInfo = {
    titleBarHeight,
    statusBarHeight,
    fontSize: fontSizeSetting,
    navHeight: titleBarHeight + statusBarHeight,
  }
  globalData.navInfo = navInfo
  storage.set('navInfo', navInfo)
}

/** The log-in tells the backends this phone's push client id. */
export const rememberPush = (id: string) => void (id && storage.set('devicePushId', id))

let asking = false
async function offerUpdate(apply: () => void) {
  if (asking) return
  asking = true
  const agreed = await showDialog({ title: '更新提示', text: '新版本已经准备好，是否重启应用？' })
  asking = false
  if (agreed) apply()
}

/** What the app does once when it starts, before any page stands. */
export function launch() {
  measureBars()
  keepHandOver()
  watchUpdates(apply => void offerUpdate(apply))
  void getPushClientId().then(rememberPush)
  // Wherever the user is by then: a tapped message leads to its job.
  onPushTap(({ orderId }) => {
    if (orderId) setTimeout(() => restartAt('/cloud/pages/DistributionList/DistributionList', { dId: orderId }), 5000)
  })
}
