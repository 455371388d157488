import { sessionUser } from '@/common/session/current'
import { factoryPage } from '@/common/session/home'
import { tab, tabBar, tabs } from '@/common/session/menuTable'
import { factoryType } from '../actor'

/** The two tabs of a factory's employee: the hub and "我的". */
export function factoryBar() {
  const hub = factoryPage(factoryType, sessionUser()?.wxOpenId, sessionUser()?.userId)
  return tabBar(tab(hub, '废铅报备', '1', '01'), tabs.WD)
}
