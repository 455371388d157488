import { settings } from '@/app/settings'
import type { Navigation } from '@/app/page'
import { writeQuery } from '@/app/registry'
import { showDialog } from '@/app/ui'
import { sameCode } from '@/common/values/codes'
import { openWebPage } from '@/common/requests/webPage'
import { jobCaller } from '@/cloud/jobs/caller'
import { askAbout } from '@/cloud/jobs/texts'

function openServerPage(page: Navigation, file: string, query: Record<string, unknown>) {
  const fields = writeQuery({ vlm: 1, jyd: 1, ...query, dOptSystem: 2 })
  openWebPage(page, `${settings.orderBase}app/delivery/${file}?${fields}`)
}

/** The order server's own page hands the rescue to a shop. */
export function openTransfer(page: Navigation, jobId: string) {
  const { userId, dealerId } = jobCaller()
  openServerPage(page, 'delivery.zds.jsp', { dId: jobId, userId, dealerId })
}

/** The order server's own page assigns the rescue to a person, who may be the user. */
export function openAssignment(page: Navigation, jobId: string) {
  const { userId, dealerId } = jobCaller()
  openServerPage(page, 'delivery.psy.jsp', { isMini: 1, dId: jobId, userid: userId, dealerid: dealerId })
}

interface WaitingOwner {
  dId: string
  dStatus?: string
  receiverName?: string
  address: string
}

/** The way to the car: asked about first, unless the rescuer is already on it. */
export async function openRescueStart(
  page: Navigation,
  { dId: jobId, dStatus, receiverName, address }: WaitingOwner,
  query: Record<string, unknown> = {},
) {
  const question = '确认后该订单即救援中，需尽快完成救援服务，确定执行该操作？'
  const text = askAbout(receiverName, address, question)
  if (!sameCode(dStatus, 60) && !(await showDialog({ title: '温馨提示', text }))) return
  page.openPage('/cloud/pages/rescueList/rescueStart', { ...query, dId: jobId })
}
