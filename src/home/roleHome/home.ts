import { inject, provide, ref, shallowRef, watch, type InjectionKey } from 'vue'
import { globalData } from '@/app/globalData'
import { usePage } from '@/app/page'
import { showChoice, showToast } from '@/app/ui'
import { useKept } from '@/common/forms/draft'
import { today } from '@/common/values/clock'
import { isOneOf, sameCode } from '@/common/values/codes'
import { openedUserId } from '@/common/trade/masterRecord'
import { askWhetherChief } from '@/common/trade/provinceChief'
import { quietly } from '@/common/requests/quietly'
import { accountsOf, sessionUser } from '@/common/session/current'
import { showEngineerTabs, showRepTabs } from '@/common/session/menus'
import type { BaseUserRecord } from '@/common/session/records'
import { hasPartner, isEmployee, isManager, layoutOf } from '@/common/session/roles'
import { getUserStatus } from '@/common/session/userStatus'
import { getNetworkType } from '@/platform/network'
import { storage } from '@/platform/storage'
import { scannedBatteries } from '@/sfa/stock/pending'
import { readBannersAndPopUps } from './calls'
import { useFigures } from './figures'
import { useMenus } from './menus'
import { useNotices } from './notices'
import { afterImage, afterLeaving, nothingOpen, opened, stillOpen } from './popups'
import { creditSummary } from './records'
import { useScan } from './scan'
import { useTargets } from './targets'

/** Managers, engineers, reps and those who only clock in buy no old batteries, and so have no credit lines for them. */
const buysOldBatteries = (userType: string) =>
  !['YWJL', 'FWGCS', 'KQDK_XSZL', 'KQDK_RS'].includes(userType) && !userType.startsWith('BF')

const isPicture = (id: unknown, state: unknown) => Number(id) > 0 && isOneOf(state, 0, 1)
const hasPictures = (record: BaseUserRecord) =>
  isPicture(record.userDoorImgId, record.userDoorAuditStatus) &&
  isPicture(record.userLicenseImgId, record.userLicenseAuditStatus)

/** A shop that lost its provider names a new one first; that lets it in for the day. */
const isLockedOut = () => sameCode(sessionUser()?.isJh, 3) && storage.getText('haveSet') < today()

/** Everything behind the role home: what it loads, shows and keeps, and where its taps lead. */
export function useRoleHome() {
  const { page, onShow, onHide, openPage } = usePage()
  const figures = useFigures()
  const menus = useMenus(figures.badges)
  const notices = useNotices()
  const { scan } = useScan()

  const isLocked = ref(false)
  const bannersAndPopUps = shallowRef(globalData.bannersAndPopUps)
  const open = ref(nothingOpen())
  /** Questions that a tap on a box opens. They stay as they are when the user comes back. */
  const asked = useKept('asked', { lithium: false, creditLine: false })
  const targets = useTargets({
    scan: () => void scan(),
    ask: question => (asked[question] = true),
    creditLines: () => figures.creditLines.value,
  })

  let firstShow = globalData.firstShow !== false && !page.reopened
  const viewer = () => ({ first: firstShow, employee: isEmployee() })

  let answered = false
  async function loadBannersAndPopUps() {
    const came = await quietly(readBannersAndPopUps())
    // Without an answer the place that was kept for banners closes.
    if (!came) return void (bannersAndPopUps.value ??= {})
    // Only the first reply opens anything.
    if (answered) return void (open.value = stillOpen(open.value, came))
    answered = true
    bannersAndPopUps.value = globalData.bannersAndPopUps = came
    open.value = opened(came, viewer())
  }

  function load() {
    const layout = layoutOf()
    if (layout === 'rep') return void showRepTabs()
    if (layout === 'engineer') return void showEngineerTabs()
    if (isManager()) void quietly(askWhetherChief())
    if (buysOldBatteries(sessionUser()?.userType ?? '') && accountsOf(globalData.loginReply).battery)
      void figures.loadCreditLines()
    if (!isManager() && hasPartner()) void figures.loadNewGoods()
  }

  /** Hands the user's master record on to other areas, and counts what waits for the user. */
  function takeRecord(record: BaseUserRecord) {
    creditSummary.set(record.edMap || undefined)
    // The reminder of missing pictures leads to the user's own record.
    if (!hasPictures(record)) openedUserId.set(sessionUser()?.userId)
    figures.countClaims(record.saleDealerId)
    figures.countSupplyOrders(record.saleDealerId)
  }

  let asking = false
  /** Codes that were scanned into the stock and not saved are kept until the user gives them up. */
  async function askAboutUnsavedCodes() {
    if (asking || !scannedBatteries.get()?.length) return
    asking = true
    const returns = await showChoice({
      title: '提示',
      text: '扫码入库页面有未入库的条码，退出后将不会保存已扫条码',
      cancelText: '继续退出',
      confirmText: '返回扫码',
    })
    asking = false
    if (returns) openPage('/sfa/pages/uniqueCode/uniqueCode-list')
    else if (returns === false) scannedBatteries.clear()
  }

  function show() {
    isLocked.value = isLockedOut()
    if (isLocked.value) return
    void askAboutUnsavedCodes()
    const record = globalData.masterRecord
    if (record) takeRecord(record)
    // The read of the log-in may have been lost.
    else void getUserStatus(sessionUser()?.userId)
    void notices.loadNotices()
    if (getNetworkType() === 'none') showToast('当前网络异常，请稍候再试')
    void loadBannersAndPopUps()
    if (!isManager() && hasPartner()) void figures.loadPoints()
  }

  load()
  onShow(show)
  onHide(() => {
    firstShow = globalData.firstShow = false
    open.value = afterLeaving(open.value)
  })
  // On a slow network the master record comes after the page.
  watch(
    () => globalData.masterRecord,
    (record, before) => {
      if (!record || !page.shown || isLocked.value) return
      takeRecord(record)
      if (!before) void notices.loadNotices()
    },
  )

  const home = {
    ...figures,
    ...menus,
    ...notices,
    ...targets,
    isLocked,
    bannersAndPopUps,
    open,
    asked,
    /** The first picture is tapped away. */
    closeImage: () => (open.value = afterImage(bannersAndPopUps.value ?? {}, viewer())),
    /** Closes whatever is open; the guide may follow. */
    close: (guide = open.value.guide) => (open.value = { ...nothingOpen(), guide }),
  }
  provide(homeKey, home)
  return home
}

type RoleHome = ReturnType<typeof useRoleHome>
const homeKey: InjectionKey<RoleHome> = Symbol('role home')

/** The home around a part of its screen. */
export const useHome = () => inject(homeKey)!
