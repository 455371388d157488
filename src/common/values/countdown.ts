import { computed, ref, watch } from 'vue'
import { useWhileShown } from '@/app/page'
import { serverTime, type Moment } from './dates'

const twoDigits = (value: number) => String(value).padStart(2, '0')

/** A remaining time as a clock shows it. What has run out, or has no end, is all zeros. */
export function countdownParts(milliseconds: number) {
  const left = milliseconds > 0 ? Math.floor(milliseconds / 1000) : 0
  return {
    days: String(Math.floor(left / 86400)),
    /** Beside the days. */
    hours: twoDigits(Math.floor(left / 3600) % 24),
    /** For a clock without days: 50 hours read "50". */
    allHours: twoDigits(Math.floor(left / 3600)),
    minutes: twoDigits(Math.floor(left / 60) % 60),
    seconds: twoDigits(left % 60),
  }
}

/** Counts down to `end` by the phone's clock. It ticks only while the page shows and the end lies ahead. */
export function useCountdown(end: () => Moment) {
  const now = ref(Date.now())
  const left = computed(() => serverTime(end()) - now.value)
  const running = computed(() => left.value > 0)
  const tick = () => void (now.value = Date.now())
  watch(end, tick, { flush: 'sync' })
  useWhileShown(() => {
    tick()
    const timer = setInterval(() => running.value && tick(), 1000)
    return () => clearInterval(timer)
  })
  return { parts: computed(() => countdownParts(left.value)), running }
}
