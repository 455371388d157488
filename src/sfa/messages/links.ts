import type { PageQuery } from '@/app/registry'
import { sameCode } from '@/common/values/codes'
import { sessionUser } from '@/common/session/current'
import { goalOf, type Goal } from '@/common/session/linkTargets'
import type { MessageLogEntry } from './calls'
import { messageReader } from './reader'

/** The fields of a message's link. The backend writes them without encoding. */
export function linkOf({ wxJupmUrl }: Pick<MessageLogEntry, 'wxJupmUrl'>): PageQuery {
  const query = (wxJupmUrl ?? '').split('?')[1] ?? ''
  const pieces = query.split('&').filter(Boolean)
  return Object.fromEntries(pieces.map(piece => piece.split('=')).map(([name, value = '']) => [name, value]))
}

function reportPage({ reportType, startDate, endDate }: PageQuery): Goal {
  const query = { startDate, endDate, reportType }
  if (sameCode(reportType, 1)) return ['/sfa/pages/note/zdWeek/day', query]
  if (sameCode(reportType, 2)) return ['/sfa/pages/note/zdWeek/week', query]
}

/** Where a message leads, and whether it counts as read then. Throws when a look-up was refused or lost. */
export async function follow(link: PageQuery): Promise<{ goal: Goal; isRead: boolean }> {
  if (link.urlType === '11') return { goal: reportPage(link), isRead: true }
  const goal = await goalOf(link, { userType: sessionUser()?.userType, record: messageReader })
  // The message about a job stays unread while the job can be opened.
  return { goal, isRead: Boolean(goal) && link.urlType !== '7' }
}
