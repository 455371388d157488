/*
 * Turns the world's jobs into the rows a manager follows: deliveries by tab, channel and search
 * words, and returns by search words. Both start from jobsOf, which picks the kind, drops jobs
 * added before addTime and puts the newest first. An empty addTime keeps them all. flatMap filters
 * and shapes in one go, an empty array leaving the job out.
 */
import { isClosed } from '@/cloud/jobs/states'
import type { Job } from '../cloud/jobs'
import { dealerById } from '../cloud/people'
import type { World } from '../practice'

type Fields = Record<string, string>

/** The tabs by the `type` that is sent for them; the last one shows all. */
const tabs: Record<string, (state: number, closed: boolean) => boolean> = {
  // Closing an order moves its job: at state 30 it leaves tab 2 for tab 5.
  1: (state, closed) => state <= 5 && !closed,
  2: (state, closed) => state > 5 && state <= 50 && !closed,
  3: (state, closed) => (state === 60 || state === 65) && !closed,
  // State 80 stays here even when the order is closed, which is why tab 5 leaves it out.
  4: state => state === 80,
  5: (state, closed) => state === 70 || (closed && state !== 80),
}

function dealerOf(world: World, { dealerId }: Job) {
  // An unknown dealer gives empty texts, so the row is still listed and searched.
  const dealer = dealerById(world, dealerId)
  return {
    d_company_name: dealer?.record.userRecordName ?? '',
    d_contact_mobile: dealer?.record.userContactPhone ?? '',
  }
}

const has = (row: object, words = '') => Object.values(row).some(value => String(value).includes(words.trim()))

const jobsOf = ({ jobs }: World, kind: Job['kind'], addTime: string) =>
  [...jobs.values()]
    .filter(job => job.kind === kind && (job.detail.tradeDistributeInfo.dAddTime ?? '') >= addTime)
    .sort((one, other) =>
      (other.detail.tradeDistributeInfo.dAddTime ?? '').localeCompare(one.detail.tradeDistributeInfo.dAddTime ?? ''),
    )

/** The delivery jobs that a manager follows. */
export const trackedJobs = (world: World, { type, storeChannel, orderInfo, addTime }: Fields) =>
  jobsOf(world, 'delivery', addTime).flatMap(job => {
    const { orderInfo: order, tradeDistributeInfo: info } = job.detail
    // A type without a tab falls back to true and shows every state.
    if (!(tabs[type]?.(Number(info.dStatus), isClosed(order)) ?? true)) return []
    if (storeChannel && storeChannel !== order.storeChannel) return []
    // These are the fields that the search looks through; the states and times added later cannot
    // be found by it.
    const names = {
      ...dealerOf(world, job),
      order_no: order.orderNo,
      order_out_id: order.orderOutId,
      store_simple_name: order.storeChannel === 'KA' ? '平安好车主' : '',
    }
    if (!has(names, orderInfo)) return []
    return {
      d_id: job.dId,
      ...names,
      d_status: info.dStatus,
      order_status: order.orderStatus,
      d_process_status: info.dProcessStatus,
      store_channel: order.storeChannel,
      order_start_time: order.orderStartTime,
      d_add_time: info.dAddTime,
      d_install_finish_time: info.dInstallFinishTime,
    }
  })

/** What customers of a manager's dealers send back; every second open one gets its money without sending anything. */
export const trackedRefunds = (world: World, { orderInfo, addTime }: Fields) =>
  jobsOf(world, 'return', addTime).flatMap((job, at) => {
    // A return job must carry its refund, as the assertion takes it for granted.
    const { refundNo, addTime: add_time } = job.refund!
    const names = { ...dealerOf(world, job), refund_no: refundNo, order_no: job.detail.orderInfo.orderNo }
    if (!has(names, orderInfo)) return []
    // at counts the jobs before the search, so searching does not change a row's outcome. A
    // finished job at place 1 gets '30' and type '1', one at place 2 gets '20' and type '2'; an
    // open one has '10'.
    const finished = job.detail.tradeDistributeInfo.dStatus === '80'
    return {
      d_id: job.dId,
      ...names,
      refund_status: finished ? (at % 2 ? '30' : '20') : '10',
      refund_type: at % 2 ? '1' : '2',
      add_time,
    }
  })
