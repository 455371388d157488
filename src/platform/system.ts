export interface SystemInfo {
  /** Pixels that the phone's own bar covers when the app fills the screen. */
  statusBarHeight: number
  fontSizeSetting: number
  platform: 'android' | 'ios' | 'other'
}

function platform(agent = navigator.userAgent) {
  if (/android/i.test(agent)) return 'android'
  // A tablet of the same maker calls itself a desktop, but has a touch screen.
  return /iphone|ipad|ipod/i.test(agent) || (/macintosh/i.test(agent) && navigator.maxTouchPoints > 1) ? 'ios' : 'other'
}

export function getSystemInfo(): SystemInfo {
  const probe = document.createElement('div')
  probe.style.cssText = 'position:fixed;visibility:hidden;height:env(safe-area-inset-top,0px)'
  document.body.append(probe)
  const statusBarHeight = probe.offsetHeight
  probe.remove()
  return { statusBarHeight, fontSizeSetting: 16, platform: platform() }
}

/** An iPhone enlarges the whole page when a field with small text takes the focus, unless this limit stands there. */
export function limitFocusZoom() {
  const viewport = document.querySelector<HTMLMetaElement>('meta[name=viewport]')
  // Its users can enlarge with two fingers all the same; elsewhere the limit would forbid that.
  if (viewport && platform() === 'ios') viewport.content += ', maximum-scale=1'
}
