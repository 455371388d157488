import { isOneOf } from '@/common/values/codes'

interface StateTexts {
  delivery: string
  rescue: string
  wallet: string
  returned: string
}

/** What each state of a job is called, by the family of pages that shows it. */
const stateTexts: Record<string, StateTexts> = {
  0: { delivery: '待接单', rescue: '待接单', wallet: '待接单', returned: '' },
  5: { delivery: '待接单', rescue: '待接单', wallet: '待接单', returned: '' },
  50: { delivery: '待配送', rescue: '已接单', wallet: '待配送', returned: '待退货' },
  60: { delivery: '配送中', rescue: '救援中', wallet: '配送中', returned: '' },
  65: { delivery: '安装中', rescue: '救援中', wallet: '', returned: '' },
  70: { delivery: '', rescue: '服务关闭', wallet: '配送关闭', returned: '' },
  80: { delivery: '服务完成', rescue: '服务成功', wallet: '配送成功', returned: '退货成功' },
}

interface Job {
  dStatus?: string
  dProcessStatus?: string
  orderStatus?: string
}

export const stateText = (job: Job, family: keyof StateTexts) => stateTexts[job.dStatus ?? '']?.[family] ?? ''

/** The trade behind a job is closed: nothing is done for it any more. */
export const isClosed = ({ orderStatus }: Job) => isOneOf(orderStatus, 0, 50)

/** An after-sales process holds the job. */
export const isHeld = ({ dProcessStatus }: Job) => isOneOf(dProcessStatus, 2)

/** The one label of a delivery job: a finished one stays finished whatever became of its trade. */
export function deliveryLabel(job: Job) {
  if (isOneOf(job.dStatus, 80)) return stateText(job, 'delivery')
  if (isClosed(job)) return '交易关闭'
  return isHeld(job) ? '已挂起' : stateText(job, 'delivery')
}

/** The label of return jobs and of the wallet's orders. */
export const afterSaleLabel = (job: Job, family: 'returned' | 'wallet') =>
  isHeld(job) && !isOneOf(job.dStatus, 80) ? '售后中' : stateText(job, family)
