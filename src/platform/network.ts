interface Connection {
  type?: string
  effectiveType?: string
  saveData?: boolean
}

const connection = () => (navigator as Navigator & { connection?: Connection }).connection ?? {}

/** Calls once when the network is back, unless the returned function is called before. */
export function whenOnline(run: () => void) {
  addEventListener('online', run, { once: true })
  return () => removeEventListener('online', run)
}

/** "none" without a network, else the kind that the browser tells, or "wifi" where it keeps that to itself. */
export function getNetworkType() {
  if (!navigator.onLine) return 'none'
  const { type, effectiveType } = connection()
  return type && !['none', 'unknown', 'other', 'cellular'].includes(type) ? type : (effectiveType ?? 'wifi')
}

/** Whether the network can carry what is not needed yet, and the user pays for it gladly. */
export const hasRoomToSpare = () =>
  navigator.onLine && !connection().saveData && !connection().effectiveType?.endsWith('2g')
