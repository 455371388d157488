import { withQuery, type PageAddress } from '@/app/registry'
import { sameCode } from '@/common/values/codes'
import { daysAgo, monthOf, monthRange } from '@/common/values/dates'
import { isProviderRole, kindOf, visitKinds, visitorOf, type VisitCustomer, type VisitKind } from '../visits/records'

type Code = string | number

/** A visit in the list, its customer under other names than elsewhere. */
export interface VisitListRow {
  visitNo?: string
  visitType?: Code
  /** 1 open, 2 finished. */
  visitStatus?: Code
  visitorId?: Code
  visitorName?: string
  visitSignInTime?: string
  visitSignOutTime?: string
  visitRemark?: string
  /** 2: a customer outside the network. */
  label?: Code
  visitedUserId: Code
  visitCustomerName?: string
  customerType?: string
  customerContactName?: string
  customerContactMobile?: string
  customerAddress?: string
  userLat?: Code
  userLng?: Code
  oilCustomerType?: Code
  userClass?: string
  userDealerNcNo?: string
}

const visitedCustomer = (row: VisitListRow): VisitCustomer => ({
  user_type: row.customerType,
  user_contact_name: row.customerContactName,
  user_contact_phone: row.customerContactMobile,
  user_address: row.customerAddress,
  user_lat: row.userLat,
  user_lng: row.userLng,
  visitStatus: row.visitStatus,
  visitNo: row.visitNo,
  visitType: row.visitType,
  user_id: row.visitedUserId,
  visitorId: row.visitorId,
  user_record_name: row.visitCustomerName,
  oilCustomerType: row.oilCustomerType,
  user_class: row.userClass,
  userDealerNcNo: row.userDealerNcNo,
})

export const isOpen = ({ visitStatus }: VisitListRow) => sameCode(visitStatus, 1)

/** An own open visit goes on in its form; every other is read. Nothing for a kind that is not known. */
export function pageOf(row: VisitListRow): PageAddress | undefined {
  const visitType = kindOf(row.visitType)
  if (!visitType) return undefined
  const { form, detail, oil } = visitKinds[visitType]
  const goesOn = isOpen(row) && sameCode(row.visitorId, visitorOf(visitType).visitorId)
  return withQuery(goesOn ? form : detail, {
    ...(oil ? { userType: visitType } : { visitType }),
    info: JSON.stringify(visitedCustomer(row)),
    label: row.label,
  })
}

/** The kinds that a role can filter its list by. */
export function kindChoices(role: string | undefined) {
  const kinds: VisitKind[] = isProviderRole(role) ? [1, 5] : [1, 2, 3, 4]
  return [{ text: '全部', value: '' }, ...kinds.map(kind => ({ text: visitKinds[kind].name, value: String(kind) }))]
}

export type Period = 1 | 2 | 3 | 4

export const periods: { text: string; value: Period }[] = [
  { text: '近7天', value: 1 },
  { text: '本月', value: 2 },
  { text: '近三月', value: 3 },
  { text: '全部', value: 4 },
]

/** As the backend takes them: months begin on their day "-1". */
export function periodBounds(period: Period, today = daysAgo(0)) {
  if (period === 4) return { startTime: '', endTime: '' }
  const [first, last] = {
    1: [daysAgo(7, today), today],
    2: [`${monthOf(today)}-1`, monthRange(today)?.[1]],
    3: [`${monthOf(daysAgo(90, today))}-1`, monthRange(today)?.[1]],
  }[period]
  return { startTime: `${first} 00:00:00`, endTime: `${last} 23:59:59` }
}
