import { globalData } from '@/app/globalData'
import { usePage } from '@/app/page'
import { useRecord } from '@/common/records/record'
import { collectorTab } from '@/common/session/parties'
import { isEmployee } from '@/common/session/roles'
import type { BaseUserRecord } from '@/common/session/records'
import { companyId } from '@/common/session/recyclingAccount'
import { typeToAdd } from '../intake/handOvers'
import { readOrder } from '../orders/calls'
import type { OutOrderDetail } from '../orders/records'
import { clearSelection } from '../stock/selection'
import { sideOf, type DetailQuery } from './rules'

/** An employee's master record is its own; the audits that count for a reward are its employer's. */
function takeEmployerAudits() {
  const { masterRecord, loginReply: reply } = globalData
  if (!isEmployee() || !masterRecord || !reply) return
  const { userLicenseAuditStatus, userDoorAuditStatus, userClass } = reply as Partial<BaseUserRecord>
  globalData.masterRecord = { ...masterRecord, userLicenseAuditStatus, userDoorAuditStatus, userClass }
}

/** The order of the detail page, and what the page does as it comes and goes. */
export function useOrderPage() {
  const { query, backTo, onShow, onHide } = usePage<DetailQuery>()
  const outId = query.outId ?? ''
  let scan = Boolean(query.scan)
  /** How often the check-in or the order form has lain on top, which may change the order: in all, and before the read. */
  let covers = 0
  let readAfter = 0
  const isOutdated = () => readAfter < covers

  const record = useRecord<OutOrderDetail>(async () => {
    const askedAfter = covers
    const detail = outId ? await readOrder(outId, scan) : undefined
    if (detail && sideOf(detail.order, companyId()) === 'buyer') scan = true
    readAfter = askedAfter
    return detail
  })

  typeToAdd.clear()
  takeEmployerAudits()
  if (query.suFlag) backTo(collectorTab)
  onHide(cause => {
    clearSelection()
    if (cause === 'covered') covers++
  })
  onShow(() => isOutdated() && void record.reload())

  return { outId, query, record, isOutdated }
}

export type OrderPage = ReturnType<typeof useOrderPage>
