import { globalData } from '@/app/globalData'
import { getPushClientId, onPushTap } from '@/platform/push'
import { agreeToRestart } from '@/platform/restart'
import { onStoredElsewhere, storage } from '@/platform/storage'
import { getSystemInfo, limitFocusZoom } from '@/platform/system'
import { watchUpdates } from '@/platform/update'
import { followLogOut } from '../session/logout'
import { openFromMessage } from '../session/start'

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
  const agreed = await agreeToRestart()
  asking = false
  if (agreed) apply()
}

/** What the app does once when it starts, before any page stands. */
export function launch() {
  measureBars()
  limitFocusZoom()
  onStoredElsewhere(followLogOut)
  watchUpdates(apply => void offerUpdate(apply))
  void getPushClientId().then(rememberPush)
  onPushTap(({ orderId }) => {
    if (!orderId) return
    const target = { path: 'cloud/pages/DistributionList/DistributionList', query: { dId: String(orderId) } }
    setTimeout(() => openFromMessage(target), 5000)
  })
}
