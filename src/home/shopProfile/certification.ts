import { globalData } from '@/app/globalData'
import type { Navigation } from '@/app/page'
import { isOneOf, sameCode } from '@/common/values/codes'
import type { BaseUserRecord } from '@/common/session/records'
import type { BarAction } from '@/components/bars/ActionBar.vue'

/** Cities in which a repair station for farm machines may be proposed. */
const farmCities = new Set(
  `820078 820121 820079 210001 210100 820291 211200 210200 210400 210500 210600 210700 210800 210900 210300 211000 211100
  211400 211300 820140 820134 230001 232800 232900 230100 230200 231000 230800 231200 820288 231100 232700 230700 230600
  230900 230300 230400 230500 220001 222500 220100 220200 222400 220300 220500 820286 820295 220800 220400 220700 220703
  220600 820296`.split(/\s+/),
)

type Shop = Partial<BaseUserRecord>

export const isCertified = ({ authAuditStatus }: Shop) => sameCode(authAuditStatus, 1)

/** Shops that fit batteries into trucks or sell electrics can become certified joint-warranty shops everywhere. */
export const mayApply = ({ userClass }: Shop) => userClass === '商用车维修店' || userClass === '电工电器店'

export const mayApplyInCity = ({ userClass, userCustomerCity }: Shop) =>
  userClass === '农机维修站' && farmCities.has(String(userCustomerCity))

/** Says how far a shop's certification is; nothing when its state allows no proposal. */
export function proposalText({ authAuditStatus }: Shop) {
  const text = '设置全国联保认证店'
  if (isOneOf(authAuditStatus, -1, 3)) return text
  if (sameCode(authAuditStatus, 0)) return `${text}（审核中）`
  return sameCode(authAuditStatus, 2) ? `${text}（审核未通过）` : ''
}

/** The button by which a shop is proposed. `status` is its audit state as the opener of the page knew it. */
export function proposalOf(
  { openPage }: Navigation,
  shop: Shop,
  userId: string | undefined,
  status?: string,
): BarAction | undefined {
  const text = proposalText(shop)
  if (!text || status === '-2' || !sameCode(globalData.loginReply?.dgdShow1, 1)) return
  const { authAuditStatus } = shop
  return { text, run: () => openPage('/batteryPicture/pages/zdsPicture/writeAuth', { authAuditStatus, userId }) }
}
