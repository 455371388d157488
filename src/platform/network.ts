interface Connection {
  type?: string
  effectiveType?: string
}

/** "none" without a network, else the kind that the browser tells, or "wifi" where it keeps that to itself. */
export function getNetworkType() {
  if (!navigator.onLine) return 'none'
  const { type, effectiveType } = (navigator as Navigator & { connection?: Connection }).connection ?? {}
  return type && !['none', 'unknown', 'other', 'cellular'].includes(type) ? type : (effectiveType ?? 'wifi')
}
