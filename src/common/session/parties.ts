import { globalData } from '@/app/globalData'
import type { PagePath } from '@/app/registry'
import { tab, type TabEntry } from './menuTable'

/** A party of the recycling chain: where its own log-in begins, and its bottom bar. */
export interface RecyclingParty {
  firstPage: PagePath
  bar: TabEntry[]
}

export const collectorTab = '/recycle/pages/tabBar/batteryRecycle/batteryRecycle'
const outletTab = '/recycle/pages/tabBar/batterySale/batterySale'
const factoryTab = '/recycle/pages/tabBar/batteryRecycle/batteryRecycleFactory'

const collecting = (page: PagePath) => tab(page, '收旧电', 'icons_01', 'icon_01')
const selling = (page: PagePath) => tab(page, '卖旧电', 'icons_02', 'icon_02')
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
}

/** The platform code of the session's recycling account: "HSWD", "SCZX", "JZZYD", "HSGC", …; a manager's is "YWJL". */
export const recyclingPlatform = () => String(globalData.userList?.sysPlatform ?? '')

export const partyOf = (platform = recyclingPlatform()) => parties[platform] ?? collector

/** The bar for a page that both kinds of log-in have among their tabs. */
export const sessionBar = () => (globalData.loginUserSysPlatform ? globalData.list : partyOf().bar)
