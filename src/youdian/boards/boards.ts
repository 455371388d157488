import { sameCode } from '@/common/values/codes'
import type { PictureName } from '@/common/pictures/pictures'
import { figure } from '@/common/values/figures'
import type { BoardRow } from './calls'

interface Board {
  title: string
  endpoint: string
  image: PictureName
  head: string[]
  /** What stands beside a shop's name. */
  says?(row: BoardRow): string
  /** The toast when no shop was picked. */
  none: string
}

/** The monthly boards by their `type`. */
export const boards: Partial<Record<string, Board>> = {
  1: {
    title: '月度榜单',
    endpoint: 'getSalesStartByFwsUserId',
    image: 'wallet/ranking',
    head: ['恭喜您,以下优店满足', '活动榜单奖励'],
    says: ({ monthStr, salesStart }) => (monthStr ?? '') + (sameCode(salesStart, 1) ? '销量之星' : '活跃之星'),
    none: '暂无关联优店荣获月度榜单',
  },
  2: {
    title: '沙龙活动',
    endpoint: 'getShaLongByFwsUserId',
    image: 'youdian/salon',
    head: ['恭喜您,以下优店满足', '沙龙活动要求'],
    none: '暂无关联优店符合沙龙终端门槛要求',
  },
  3: {
    title: '门头补贴',
    endpoint: 'getStoreSubsidyByFwsUserId',
    image: 'youdian/front',
    head: ['恭喜您,以下优店满足', '门头补贴要求'],
    none: '暂无关联优店符合门头补贴要求',
  },
  4: {
    title: '淘汰预警',
    endpoint: 'getStoreOutByFwsUserId',
    image: 'youdian/warning',
    head: ['您以下优店', '已连续2个月得分<60，即将触发淘汰机制！'],
    says: ({ score }) => `本月得分${figure(score)}`,
    none: '门店管理不错哦，暂无淘汰触发的优店',
  },
}
