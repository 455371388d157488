import { showDialog } from '@/app/ui'
import { getPosition, LocationError, locationPermission } from './location'

export type Permission = 'camera' | 'album' | 'location'
/** held: it was there. granted: the user agreed just now. refused: just now. refusedAgain: already before. */
export type PermissionOutcome = 'held' | 'granted' | 'refused' | 'refusedAgain'

/** For browsers that don't tell what was answered before. */
let refusedBefore = false

async function requestLocation(): Promise<PermissionOutcome> {
  const before = await locationPermission()
  if (before === 'granted') return 'held'
  const again = before === 'denied' || refusedBefore
  try {
    await getPosition()
    return 'granted'
  } catch (error) {
    // Whoever has no position at the moment may have agreed all the same.
    if (!(error instanceof LocationError) || error.kind !== 'denied') return 'granted'
    refusedBefore = true
    return again ? 'refusedAgain' : 'refused'
  }
}

/**
 * Whether the app may use something of the phone, asking the user where that is needed. Photos are taken by the phone's
 * own camera app and saved as downloads: for those a browser asks nobody.
 */
export const requestPermission = async (name: Permission): Promise<PermissionOutcome> =>
  name === 'location' ? requestLocation() : 'held'

export const isAllowed = (outcome: PermissionOutcome) => outcome === 'held' || outcome === 'granted'

const names: Record<Permission, string> = { camera: '相机', album: '照片', location: '位置信息' }

/** A browser can't open its settings: this tells the user where they are. */
export async function openSettings(name: Permission) {
  await showDialog({
    title: `允许使用${names[name]}`,
    text: `请在浏览器的网站设置（地址栏旁的图标）或手机的应用权限中，允许使用${names[name]}，再回到这里重试。`,
    confirmText: '知道了',
    showCancel: false,
  })
}
