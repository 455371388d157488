import type { PagePath } from '@/app/registry'
import { sameCode } from '@/common/values/codes'
import type { PictureName } from '@/common/pictures/pictures'
import { ownAccount } from './dealer'

interface Tile {
  title: string
  path: PagePath
  icon: PictureName
}

const returnSettlement: Tile = {
  title: '还货结算',
  path: '/cloud/pages/psH5/returnSettlement',
  icon: 'wallet/returnSettlement',
}
const rewardPunish: Tile = { title: '奖罚明细', path: '/cloud/pages/psH5/rewardPunish', icon: 'wallet/rewardPunish' }
const statement: Tile = { title: '财务对账单', path: '/cloud/pages/psH5/detailed-list', icon: 'wallet/statement' }

const dealerTiles: Tile[] = [
  returnSettlement,
  { title: '还货配送单', path: '/cloud/pages/psH5/returnDeliver', icon: 'wallet/returnDeliver' },
  rewardPunish,
  { title: '配送结算', path: '/cloud/pages/wallet/index', icon: 'wallet/delivery' },
  statement,
  { title: '考核奖罚', path: '/cloud/pages/assess/index', icon: 'wallet/assess' },
  { title: '冲账账单', path: '/cloud/pages/psH5/offsetBill', icon: 'wallet/offsetBill' },
]

/** Sub-providers are paid by the provider above them, which has the bills. */
const subProviderTiles: Tile[] = [
  returnSettlement,
  rewardPunish,
  statement,
  { title: '配送结算', path: '/cloud/pages/psH5/distributionSettlement', icon: 'wallet/delivery' },
]

/** The money pages that the dealer has; none without an account. */
export function tilesOfDealer(): Tile[] {
  const { d_id, d_level } = ownAccount()
  if (!d_id) return []
  return sameCode(d_level, 15) ? subProviderTiles : dealerTiles
}
