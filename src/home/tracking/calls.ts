import { patient, requests } from '@/common/requests/backend'
import { daysAgo } from '@/common/values/dates'
import { rowsOf } from '@/common/requests/reply'
import { sessionUser } from '@/common/session/current'
import type { TrackedJob, TrackedRefund } from './tracked'

/** Managers see the last 90 days of the dealers in their charge. */
const inCharge = () => ({ managerUserId: sessionUser()?.userId, addTime: `${daysAgo(90)} 00:00:00` })

interface JobQuestion {
  /** The state's tab, from 1. */
  type: number
  storeChannel: string
  /** A shop or an order number. */
  orderInfo: string
}

export async function readTrackedJobs(question: JobQuestion, page: number, limit: number) {
  const fields = { ...inCharge(), ...question, csType: '', page, limit }
  return rowsOf(await requests.recycling<TrackedJob[]>('dealerService/queryYwjlTraderOrderList', fields, patient))
}

/** All of them at once. A job can have several refunds, so `d_id` repeats. */
export async function readRefundOrders({ orderInfo }: { orderInfo: string }) {
  const fields = { ...inCharge(), orderInfo }
  return rowsOf(
    await requests.recycling<TrackedRefund[]>('dealerService/queryYwjlTraderOrderRefundList', fields, patient),
  )
}
