interface Connection {
  type?: string
  effectiveType?: string
}

/** Calls once when the network is back, unless the returned function is called before. */
export function whenOnline(run: () => void) {
  addEventListener('online', run, { once: true })
  return () => removeEventListener('online', run)
}

/** "none" without a network, else the kind that the browser tells, or "wifi" where it keeps that to itself. */
export function getNetworkType() {
  if (!navigator.onLine) return 'none'
  const { type, effectiveType } = (navigator as Navigator & { connection?: Connection }).connection ?? {}
  return type && !['none', 'unknown', 'other', 'cellular'].includes(type) ? type : (effectiveType ?? 'wifi')
}
