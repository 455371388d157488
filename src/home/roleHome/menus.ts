import { computed } from 'vue'
import { globalData } from '@/app/globalData'
import { isSet, sameCode } from '@/common/values/codes'
import { picture } from '@/common/pictures/pictures'
import { listIn } from '@/common/requests/reply'
import { commonBoxes, type MenuEntry } from '@/common/session/menuTable'
import { isManager, layoutOf } from '@/common/session/roles'
import { engineerTop } from './entries'

interface MenuTab {
  name: string
  /** A box of the server's choice that this app does not know leaves its place empty. */
  boxes: (MenuEntry | undefined)[]
}

/** For those whose shop programme has begun. */
const couponOrder: MenuEntry = {
  title1: '采购下单',
  title2: '采购下单',
  page: '/sfa/pages/orderTrack/cgxd',
  menuTag: 'CGXD',
  image: picture('menu-psdd'),
}

const session = () => globalData.loginReply
const hasCredit = () => Boolean(Number(globalData.masterRecord?.edMap?.amount))

/** Waste lead is reported by managers, reps and central transfer points. */
const reportsLead = () =>
  isManager() || sameCode(session()?.userIsJzzyd, 1) || Boolean(session()?.user.userType.startsWith('BF'))

/**
 * The session's boxes as the user may see them. Menus and master record can arrive after the page: what they change
 * shows by itself.
 */
export function useMenus(badges: { value: Record<string, number> }) {
  const topBoxes = computed(() => (layoutOf() === 'engineer' ? engineerTop : (globalData.topBoxes ?? [])))
  const cloudBoxes = computed(() => globalData.cloudBoxes ?? [])
  const qualityBoxes = computed(() => globalData.qualityBoxes ?? [])
  const newBatteryBoxes = computed(() => {
    const record = globalData.masterRecord
    const countsStock = !record || isSet(record.userDealerNcNo)
    return (globalData.newBatteryBoxes ?? []).filter(({ title1 }) => countsStock || title1 !== '库存采集')
  })
  const recyclingBoxes = computed(() => {
    const buys = session()?.user.userType !== 'ZDS' || hasCredit()
    return (globalData.recyclingBoxes ?? []).filter(
      ({ title1 }) => (title1 !== '废铅报备' || reportsLead()) && (title1 !== '收旧电' || buys),
    )
  })
  const afterSaleBoxes = computed(() =>
    (globalData.afterSaleBoxes ?? []).map(entry => ({ ...entry, pageCount: badges.value[entry.title1] })),
  )

  const tabs = computed<MenuTab[]>(() => {
    const favourites = listIn(session()?.cyMenu)
    const own: MenuTab[] = [
      { name: '常用', boxes: favourites.map(({ menu_tag }) => commonBoxes[menu_tag]) },
      { name: '网单', boxes: cloudBoxes.value },
      {
        name: '新电池',
        boxes: isSet(session()?.isRealYdSec) ? [...newBatteryBoxes.value, couponOrder] : newBatteryBoxes.value,
      },
      { name: '质量售后', boxes: qualityBoxes.value },
      { name: '旧电回收', boxes: recyclingBoxes.value },
      { name: '配套售后', boxes: afterSaleBoxes.value },
    ]
    return own.filter(({ boxes }) => boxes.length)
  })

  return { topBoxes, cloudBoxes, newBatteryBoxes, recyclingBoxes, qualityBoxes, afterSaleBoxes, tabs }
}
