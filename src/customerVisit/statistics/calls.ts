import { settings } from '@/app/settings'
import { patient, requests } from '@/common/requests/backend'
import { dataOf, type Maybe } from '@/common/requests/reply'
import { neededUserId, sessionUser } from '@/common/session/current'

type Count = Maybe<string | number>

/** A provider's visits of one month. A shop that was visited several times on a day counts once. */
interface VisitStatistics {
  /** One row: the visits and the customers visited. */
  list1?: Maybe<{ s1?: Count; s2?: Count }[]>
  /** For each employee the name, the visits and the shops visited. */
  list2?: Maybe<{ s1?: string; s2?: Count; s3?: Count }[]>
  /** For each shop the name and its visits. */
  list3?: Maybe<{ s1?: string; s4?: Count }[]>
}

/** @param month "YYYY-MM" */
export const readVisitStatistics = async (month: string) =>
  dataOf(
    await requests.recycling<VisitStatistics>('vlmVisit/queryFwsVisit', { userId: neededUserId(), month }, patient),
  )

/** Where the spreadsheet with the visits of a month lies. */
export const visitSheet = (month: string) =>
  `${settings.recycleBase}vlmVisit/downloadVlmVisit?userId=${encodeURIComponent(sessionUser()?.userId ?? '')}&month=${month}`
