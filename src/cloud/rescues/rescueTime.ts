import { reactive, ref } from 'vue'
import { showToast } from '@/app/ui'
import { useAction } from '@/common/records/action'
import { setServiceTime } from './calls'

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
