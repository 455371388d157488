import type { PagePath } from '@/app/registry'
import { sameCode } from '@/common/values/codes'
import type { PictureName } from '@/common/pictures/pictures'
import { ownAccount } from './dealer'

interface Tile {
  title: string
  path: PagePath
  imgUrl: PictureName
}

const returnSettlement: Tile = {
  title: '还货结算',
  path: '/cloud/pages/psH5/returnSettlement',
  imgUrl: 'wallet/returnSettlement',
}
const rewardPunish: Tile = { title: '奖罚明细', path: '/cloud/pages/psH5/rewardPunish', imgUrl: 'wallet/rewardPunish' }
const statement: Tile = { title: '财务对账单', path: '/cloud/pages/psH5/detailed-list', imgUrl: 'wallet/statement' }

const standard: Tile[] = [
  returnSettlement,
  { title: '还货配送单', path: '/cloud/pages/psH5/returnDeliver', imgUrl: 'wallet/returnDeliver' },
  rewardPunish,
  { title: '配送结算', path: '/cloud/pages/wallet/index', imgUrl: 'wallet/delivery' },
  statement,
  { title: '考核奖罚', path: '/cloud/pages/assess/index', imgUrl: 'wallet/assess' },
  { title: '冲账账单', path: '/cloud/pages/psH5/offsetBill', imgUrl: 'wallet/offsetBill' },
]

/** Sub-providers are paid by the provider above them, which has the bills. */
const level15: Tile[] = [
  returnSettlement,
  rewardPunish,
  statement,
  { title: '配送结算', path: '/cloud/pages/psH5/distributionSettlement', imgUrl: 'wallet/delivery' },
]

/** The money pages that the dealer has; none without an account. */
export function tilesOfDealer(): Tile[] {
  const { d_id, d_level } = ownAccount()
  if (!d_id) return []
  return sameCode(d_level, 15) ? level15 : standard
}
