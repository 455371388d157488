import { withQuery, type PageAddress } from '@/app/registry'
import { isSet } from '@/common/values/codes'
import type { PictureName } from '@/common/pictures/pictures'
import type { LoginReply } from '@/common/session/records'
import { rootOf } from '../programme/calls'
import type { Generation } from '../programme/records'

interface HubEntry {
  title: string
  /** A line under the title. */
  line?: string
  image: PictureName
  /** Without one a tap opens nothing. */
  page?: PageAddress
}

/** What leads on from the hub of a generation, by the user's role and flags. */
export function hubTiles(
  generation: Generation,
  userType: string | undefined,
  { ydShow, isYdUser }: Partial<LoginReply>,
): HubEntry[] {
  const shops = (page?: PageAddress): HubEntry => ({
    title: '优店列表',
    line: '优店备档验收',
    image: 'youdian/shops',
    page,
  })
  const tile = (title: string, line: string, page: PageAddress, image: PictureName = 'wallet/figures'): HubEntry => ({
    title,
    line,
    image,
    page,
  })
  const root = rootOf(generation)

  if (generation === 1) {
    if (userType === 'YWJL')
      return [
        shops(`${root}/yd-list-ywjl`),
        tile('数据统计', '优店数据统计', '/sfa/pages/youdian/yd/statistics2'),
        tile('连锁终端', '连锁终端', '/sfa/pages/youdian/yd/chain-list', 'youdian/front'),
      ]
    if (!isSet(ydShow)) return []
    const figures = isSet(isYdUser) ? '/sfa/pages/youdian/yd/statistics3' : '/sfa/pages/youdian/yd/statistics'
    return [shops(`${root}/yd-list`), tile('数据统计', '查询优店月年数据', figures)]
  }

  if (userType === 'YWJL') return [shops(`${root}/yd-list-ywjl`)]
  return [
    shops(userType === 'FWS' || isSet(ydShow) ? `${root}/yd-list` : undefined),
    tile('优店对账单', '优店对账单', '/partner/pages/youdian/yd/billList', 'wallet/statement'),
    tile('优店券活动', '优店券活动', '/partner/pages/youdian/ydTicket/index', 'menu-krq'),
  ]
}

const board = (type: number, title: string, image: PictureName): HubEntry => ({
  title,
  image,
  page: withQuery('/sfa/pages/youdian/yd/bd', { type }),
})

/** The monthly boards, which only the first generation has. */
export const boardEntries = [
  board(1, '月度榜单', 'wallet/ranking'),
  board(2, '沙龙活动', 'youdian/salon'),
  board(3, '门头补贴', 'youdian/front'),
  board(4, '淘汰预警', 'youdian/warning'),
]
