import { settings } from '@/app/settings'
import { writeQuery } from '@/app/registry'
import { sameCode } from '@/common/values/codes'
import { serverTime } from '@/common/values/dates'
import { deliveryLabel } from '@/cloud/jobs/states'
import { hoursText } from '@/cloud/jobs/texts'

/** What a manager follows of the order cloud, as the recycling backend lists it. */
export interface TrackedRow {
  /** The job's id on the order cloud. */
  d_id: string
  d_company_name?: string
  d_contact_mobile?: string
}

export interface TrackedJob extends TrackedRow {
  d_status?: string
  order_status?: string
  d_process_status?: string
  store_channel?: string
  order_out_id?: string
  /** The key account behind an order of the channel "KA". */
  store_simple_name?: string
  order_no?: string
  order_start_time?: string
  d_add_time?: string
  d_install_finish_time?: string
}

export interface TrackedRefund extends TrackedRow {
  refund_no?: string
  refund_status?: string
  /** "1": the money goes back without the goods. */
  refund_type?: string
  add_time?: string
}

export const jobState = (job: TrackedJob) =>
  deliveryLabel({ dStatus: job.d_status, orderStatus: job.order_status, dProcessStatus: job.d_process_status })

/** How long a finished job took, or how long an open one has been waiting; empty when that can't be told. */
export function jobHours(job: TrackedJob) {
  const isDone = sameCode(job.d_status, 80)
  const hours = hoursText(serverTime(job.d_add_time), isDone ? serverTime(job.d_install_finish_time) : Date.now())
  return hours && `${isDone ? '时效' : '已派单'}${hours}小时`
}

/** The order server's own page of a job's refund. */
export const refundPage = (jobId: string) =>
  `${settings.orderBase}app/delivery/delivery.c.sh.jxs.detail.jsp?${writeQuery({ dId: jobId })}`

export function refundState({ refund_status, refund_type }: Omit<TrackedRefund, 'd_id'>) {
  if (sameCode(refund_status, 30)) return '已完成'
  if (sameCode(refund_status, 20)) return '待退款'
  if (!sameCode(refund_status, 10)) return ''
  return sameCode(refund_type, 1) ? '待退款' : '待退货'
}
