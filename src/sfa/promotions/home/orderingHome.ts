/*
 * Drives the home from which shops order: it forwards an address that names an order, shows
 * recycling prices and tabs, and opens the targets of its tiles. What it shows follows the session
 * and `globalData`, which it also writes to when the campaign is running. A tile passes
 * `openTarget`, which checks rights, and then `open`, which resolves the address and starts the
 * purchase.
 */
import { computed, shallowRef, watch } from 'vue'
import { globalData } from '@/app/globalData'
import { usePage } from '@/app/page'
import { pageAt, type PagePath } from '@/app/registry'
import { showToast } from '@/app/ui'
import { useAction } from '@/common/records/action'
import { splitCodes } from '@/common/values/codes'
import { serverTime } from '@/common/values/dates'
import { offerMembership } from '@/common/trade/offerMembership'
import type { PriceRuleRow } from '@/common/values/prices'
import { startPurchase } from '@/common/trade/purchase'
import { quietly } from '@/common/requests/quietly'
import { sessionUser } from '@/common/session/current'
import { roleHome } from '@/common/session/home'
import { hasPartner, isEmployee } from '@/common/session/roles'
import { getUserStatus } from '@/common/session/userStatus'
import { ownUserId } from '@/sfa/cart/buyer'
import { checkSupplier } from '@/sfa/cart/calls'
import { readCampaignProgress } from '../campaign/calls'
import { useNetworkWarning } from '../networkWarning'
import { readRecyclingPrices } from './calls'
import { useScanner } from './scanner'

export const pointsMall: PagePath = '/jsIndex/pages/jfsc'
export const luckyDraw: PagePath = '/jsIndex/pages/jfcj'
const seriesList: PagePath = '/sfa/pages/placeOrder/placeOrderV7'

/** For the shops of a province that collects old batteries. The province's businesses may come after the page. */
function useRecyclingPrices() {
  const prices = shallowRef<PriceRuleRow[]>([])
  // Evaluated inside the watch, so businesses that arrive later can still bring the prices up.
  const showsPrices = () => sessionUser()?.userType === 'ZDS' && splitCodes(globalData.ownBusinesses).includes('JDHS')
  watch(
    [showsPrices, () => globalData.salesUser?.dealer_type],
    async ([shows, channel], _, onCleanup) => {
      // If the user's data changes during a request, the cleanup marks that run as outdated.
      // Otherwise a slow reply for the former channel could overwrite the newer prices.
      let outdated = false
      onCleanup(() => (outdated = true))
      const rows = shows ? await quietly(readRecyclingPrices(channel)) : []
      if (!outdated) prices.value = rows ?? []
    },
    { immediate: true },
  )
  return prices
}

export function useOrderingHome() {
  const page = usePage<{ type: string; id: string; todet: string }>()
  const { type, id, todet } = page.query
  // Undefined unless the address gives one of these two reasons; with a refusal the campaign is
  // not read.
  const refusal = (['noId', 'nodistance'] as const).find(reason => reason === type)

  page.onOpen(() => {
    // The order's detail needs the user's side of it: a provider sees it as a delivery, everybody
    // else as a purchase.
    if (id && todet === 'cg')
      page.openPage('/sfa/pages/orderTrack/orderDetail', {
        orderId: id,
        type: sessionUser()?.userType === 'FWS' ? 'ps' : 'cg',
      })
    if (id && todet === 'hs') page.openPage('/recycle/pages/batterySale/saleOrderDetail', { outId: id, type: '' })
  })

  if (!refusal)
    void quietly(readCampaignProgress()).then(campaign => {
      // The flag is only raised here, never lowered. An end time that gives NaN compares as false
      // and leaves it alone.
      if (serverTime(campaign?.endTime) > Date.now()) globalData.activeFlag = true
    })
  page.onShow(() => void getUserStatus(sessionUser()?.userId))
  useNetworkWarning()

  const tabs = computed(() =>
    globalData.tabs?.map(tab => {
      const active = tab.page === roleHome
      return { ...tab, active, icon: active ? tab.icon1 : tab.icon2 }
    }),
  )

  const check = useAction()
  function open(target: string) {
    // Resolved before the purchase starts, so a target without a page changes nothing.
    const address = pageAt(target, page.page.path)
    if (!address) return
    // An order from here is the user's own, whatever shop the last one was for.
    startPurchase()
    page.openPage(address)
  }

  // The order of the tests matters. `seriesList` contains "sfa" and would skip its supplier check
  // if the pattern came first. The pattern is case-sensitive: "/jsIndex/pages/jfsc" does not match
  // "index", so the points mall needs a partner, and without one membership is offered.
  function openTarget(target = '') {
    if (isEmployee() && (target === pointsMall || target === luckyDraw)) showToast('抱歉，员工无操作该模块权限')
    else if (target === seriesList)
      void check.read({ load: () => checkSupplier(ownUserId()), overlay: '加载中', then: () => open(target) })
    else if (/sfa|index/.test(target) || hasPartner()) open(target)
    else void offerMembership(page)
  }

  return { refusal, tabs, prices: useRecyclingPrices(), scan: useScanner(), openTarget }
}
