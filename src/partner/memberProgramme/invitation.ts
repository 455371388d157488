import type { Navigation } from '@/app/page'
import { withQuery, type PageAddress } from '@/app/registry'
import { wantPage } from '@/common/session/current'
import { entryPage } from '@/common/session/home'
import { storage } from '@/platform/storage'

/** Who invited, by the keys of an invitation's address: a captain, or a repair shop's worker, and the team. */
const keys = ['wholesaleId', 'wId', 'tId'] as const
export type Invitation = Record<(typeof keys)[number], string>

/** The address of a scanned invitation may hold the code as it was encoded for the picture. */
function decoded(text: string) {
  try {
    return decodeURIComponent(text)
  } catch {
    return text
  }
}

/** Keeps who invited until the sign-up. `q` is the text of a scanned code: "D_" or "W_", the inviter and the team. */
export function keepInvitation({ q, ...invitation }: Partial<Invitation & { q: string }>) {
  if (!q) return keys.forEach(key => storage.set(key, invitation[key] ?? ''))
  const [mark = '', inviter = '', team = ''] = decoded(q).split('_')
  // A whole address may stand before the mark.
  const isWorker = mark.endsWith('W')
  if (!isWorker && !mark.endsWith('D')) return
  storage.set('wId', isWorker ? inviter : '')
  storage.set('wholesaleId', isWorker ? '' : inviter)
  storage.set('tId', team)
}

export const keptInvitation = () => Object.fromEntries(keys.map(key => [key, storage.getText(key)])) as Invitation

/** Who invites, for the user to read: all that an invitation tells is the inviter's number. */
export function inviterText() {
  const { wholesaleId, wId } = keptInvitation()
  if (wholesaleId.trim()) return `队长（编号${wholesaleId}）邀请您加入`
  return wId.trim() && `好友（编号${wId}）邀请您加入`
}

export const invitationPage = () => withQuery('/partner/pages/index/index', keptInvitation())

/** The log-in gives the own phone number, without which nobody joins. It leads back to the invitation. */
export function logInFirst({ restartAt }: Navigation, back: PageAddress = invitationPage()) {
  wantPage(back)
  restartAt(entryPage)
}
