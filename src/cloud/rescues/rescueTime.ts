import { reactive, ref } from 'vue'
import { showToast } from '@/app/ui'
import { useAction } from '@/common/records/action'
import { serverTime } from '@/common/values/dates'
import { setServiceTime } from './calls'

interface WheelOption {
  text: string
  value: number
  children?: WheelOption[]
}

const pad = (value: number) => String(value).padStart(2, '0')
const wheel = (from: number, to: number, unit: string, below?: (value: number) => WheelOption[]): WheelOption[] =>
  Array.from({ length: to - from + 1 }, (_, at) => ({
    text: pad(from + at) + unit,
    value: from + at,
    children: below?.(from + at),
  }))

const minutes = wheel(0, 59, '分')
const hours = wheel(0, 23, '时', () => minutes)
const days = [28, 29, 30, 31].map(last => wheel(1, last, '日', () => hours))

/** Year, month, day, hour and minute; each month has its own days. */
export const timeWheels = wheel(2020, 2030, '年', year =>
  wheel(1, 12, '月', month => days[new Date(year, month, 0).getDate() - 28]),
)

export function wheelsAt(text?: string) {
  const at = new Date(serverTime(text) || Date.now())
  return [at.getFullYear(), at.getMonth() + 1, at.getDate(), at.getHours(), at.getMinutes()]
}

/** The server's form of a picked moment: "2026-05-06 07:08:00". */
export function timeText(picked: WheelOption[]) {
  const [year, month, day, hour, minute] = picked.map(({ value }) => pad(value))
  return `${year}-${month}-${day} ${hour}:${minute}:00`
}

/**
 * Changes the time agreed with the car owner. `show` puts it on the page at once, and puts the old one back when the
 * server did not take it; the wheels then start at the picked one, for another try.
 */
export function useServiceTime(show: (jobId: string, time: string) => void) {
  const picking = ref(false)
  const start = ref<string>()
  /** The jobs whose new time is on its way: until it has arrived they are not handed on. */
  const saving = reactive(new Set<string>())
  let job = { jobId: '', before: '' }

  function pickTime(jobId: string, dServiceTime = '') {
    if (saving.has(jobId)) return
    if (jobId !== job.jobId) start.value = undefined
    job = { jobId, before: dServiceTime }
    picking.value = true
  }

  /** Nobody is sent out before the car owner knows when. */
  function withTime(jobId: string, time: string | undefined, missing: string, go: () => unknown) {
    if (time) return go()
    showToast(missing)
    pickTime(jobId)
  }

  /** Gives true once the server has taken the time. */
  async function saveTime(serviceTime: string) {
    const { jobId, before } = job
    show(jobId, serviceTime)
    saving.add(jobId)
    // An action of its own, since the time of one row need not wait for that of another.
    const taken = await useAction().run(setServiceTime(jobId, serviceTime))
    saving.delete(jobId)
    start.value = taken ? undefined : serviceTime
    // Meanwhile the page may have loaded anew and show what held before.
    show(jobId, taken ? serviceTime : before)
    return taken
  }

  return { picking, start, saving, pickTime, withTime, saveTime }
}
