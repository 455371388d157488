import { globalData } from '@/app/globalData'
import type { PagePath } from '@/app/registry'
import { isOneOf } from '@/common/values/codes'
import { tab, type TabEntry } from './menuTable'
import { recyclingPlatform } from './recyclingAccount'

/** A party of the recycling chain: where its own log-in begins, and its bottom bar. */
interface RecyclingParty {
  firstPage: PagePath
  bar: TabEntry[]
}

export const collectorTab = '/recycle/pages/tabBar/batteryRecycle/batteryRecycle'
const outletTab = '/recycle/pages/tabBar/batterySale/batterySale'
const factoryTab = '/recycle/pages/tabBar/batteryRecycle/batteryRecycleFactory'
const transfers = '/recycle/pages/transAcc/transAcc'
const recyclerOrders = '/recycle/pages/tabBar/recycleOrder/recycleOrder'
const dealerOrders = '/recycle/pages/tabBar/recycleOrder/recycleOrderJxs'

const collecting = (page: PagePath) => tab(page, '收旧电', 'icons_01', 'icon_01')
const selling = (page: PagePath) => tab(page, '卖旧电', 'icons_02', 'icon_02')
const ordering = (page: PagePath) => tab(page, '回收订单', 'icons_06', 'icon_06')
const store = tab('/recycle/pages/oldBatLibraryNew/oldBatLibraryNew', '旧电库', 'icons_03', 'icon_03')
const mine = tab('/recycle/pages/myCenter/myCenter', '我的', 'icons_04', '03')

/** Centres, transfer points, and every platform without a row of its own. */
export const collector: RecyclingParty = {
  firstPage: collectorTab,
  bar: [collecting(collectorTab), selling('/recycle/pages/tabBar/batterySale/batterySaleSCZX'), store, mine],
}

export const parties: Record<string, RecyclingParty> = {
  HSWD: { firstPage: outletTab, bar: [selling(outletTab), store, mine] },
  HSGC: { firstPage: factoryTab, bar: [collecting(factoryTab), store, mine] },
  SCZX_SJ: { firstPage: transfers, bar: [tab(transfers, '转运单', 'icons_01', 'icon_01'), mine] },
  SQHSS: { firstPage: recyclerOrders, bar: [ordering(recyclerOrders), mine] },
  JXS: { firstPage: dealerOrders, bar: [ordering(dealerOrders), mine] },
}

/** An account that is unregistered, locked, under review or rejected has no first page. */
export const isAdmitted = (userStatus: unknown) => !isOneOf(userStatus, -4, -3, 1, -2)

export const partyOf = (platform = recyclingPlatform()) => parties[platform] ?? collector

/** The bar for a page that both kinds of log-in have among their tabs. */
export const sessionBar = () => (globalData.loginReply ? globalData.tabs : partyOf().bar)
