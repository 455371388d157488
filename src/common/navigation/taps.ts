/** For buttons that open something of the phone: a finger that taps twice opens nothing twice. */
export function useTaps(pause = 1000) {
  let last = -pause
  const isTooSoon = () => performance.now() - last < pause
  return {
    isTooSoon,
    /** Whether this tap counts. */
    counts() {
      if (isTooSoon()) return false
      last = performance.now()
      return true
    },
  }
}
