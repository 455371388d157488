import { withQuery, type PageAddress } from '@/app/registry'
import { picture } from '@/common/pictures/pictures'
import { share } from '@/platform/share'
import { rememberedKind, type MemberAccount } from './accounts'

/** Whose invitation it is, by the keys of its address, and the team. */
export type Inviter = { key: 'wholesaleId' | 'wId'; id: string; tId: string }

/** What is missing is one blank, in the code and in the address. */
const orBlank = (id: unknown) => String(id || ' ')

/** Nothing for whoever is no captain on this phone. */
export function captainOf(account: MemberAccount): Inviter | undefined {
  const ids = { JS: undefined, EP: orBlank(account.wholesale_id), JXS: orBlank(account.d_id) }
  const id = ids[rememberedKind()]
  return id ? { key: 'wholesaleId', id, tId: orBlank(account.t_id) } : undefined
}

export const workerOf = ({ w_id, t_id }: MemberAccount): Inviter => ({
  key: 'wId',
  id: orBlank(w_id),
  tId: orBlank(t_id),
})

/** The text of the QR code, and the address that it and the shared card open. */
export const invitationOf = ({ key, id, tId }: Inviter) => ({
  code: `${key === 'wId' ? 'W' : 'D'}_${id}_${tId}`,
  path: withQuery('/partner/pages/index/index', key === 'wId' ? { tId, wId: id } : { wholesaleId: id, tId }),
})

export const shareWithFriends = (path: PageAddress) =>
  share({ title: '卖Karsto电瓶，大家一起来赚钱！就等你了！', path, image: picture('points/member-poster') })
