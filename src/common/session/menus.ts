import { globalData } from '@/app/globalData'
import { patient, requests } from '@/common/requests/backend'
import { isOneOf, sameCode } from '@/common/values/codes'
import { readBusinessByProvince } from '@/common/requests/dictionary'
import { askQuietly, quietly } from '@/common/requests/quietly'
import { dataOf, rowsOf } from '@/common/requests/reply'
import { accountsOf, isUsable, roleOf, sameSession } from './current'
import {
  afterSale,
  certifiedShop,
  manager,
  managerAfterSale,
  managerOldBatteries,
  mine,
  newBattery,
  orderCloud,
  priceTags,
  quality,
  recycling,
  tabBar,
  tabs,
  topRow,
  type MenuEntry,
  type MenuTable,
  type TabEntry,
} from './menuTable'
import type { BaseUserRecord, ServerMenuTag } from './records'

declare module '@/app/globalData' {
  interface GlobalData {
    /** The business codes of every province, and those of the user's own. */
    businessesByProvince?: Record<string, string>
    ownBusinesses?: string
    /** Whether the user's city takes part in the warranty-card campaign, nothing while that is unknown; its row. */
    isCampaignCity?: boolean
    campaignCity?: Record<string, unknown>
    /** Audit states of the two certified-shop applications, 1 approved. */
    authAuditStatus?: number | string
    ldAuthAuditStatus?: number | string
    isInHubei?: boolean
    /** The price page shows its publish button. */
    publishesPrices?: boolean
    tabs?: TabEntry[]
    topBoxes?: MenuEntry[]
    newBatteryBoxes?: MenuEntry[]
    cloudBoxes?: MenuEntry[]
    recyclingBoxes?: MenuEntry[]
    qualityBoxes?: MenuEntry[]
    afterSaleBoxes?: MenuEntry[]
    ownBoxes?: MenuEntry[]
  }
}

/** The businesses that each province has. A dictionary that can't be read sets nothing. */
async function askBusiness(use: (provinces: Record<string, string>) => void) {
  const provinces = await quietly(readBusinessByProvince())
  if (provinces) use(provinces)
}

/** Reads whether the user's city takes part in the warranty-card campaign. Throws when that was refused or lost. */
export async function readCampaignCity() {
  const current = sameSession()
  const cities = globalData.loginReply?.customerCityName ?? ''
  const reply = await requests.recycling<{ city_name: string }[]>('outOrderAppController/queryWarrantyActInfo')
  const city = rowsOf(reply).find(row => row.city_name && cities.includes(row.city_name))
  if (current()) Object.assign(globalData, { isCampaignCity: Boolean(city), campaignCity: city })
  return Boolean(city)
}

/** Reads the certified-shop states of a provider or shop; without an answer the menus go on without. */
async function readMasterRecord(userId: string, userType: string) {
  const reply = await askQuietly(
    requests.recycling<BaseUserRecord>('appUserService/queryBaseUserInfoById', { userId }, patient),
  )
  const record = reply && dataOf(reply)
  if (!record) return
  const { ldAuthAuditStatus, authAuditStatus } = record
  globalData.ldAuthAuditStatus = ldAuthAuditStatus
  if (userType === 'ZDS') globalData.authAuditStatus = authAuditStatus
}

/** An employee acts for its employer, who takes the place of the user; the employee stays known beside it. */
function swapEmployee() {
  const reply = globalData.loginReply!
  const swaps = Boolean(reply.pUser) && reply.user?.userType === 'YG'
  if (swaps) globalData.loginReply = { ...reply, YGuser: reply.user, user: reply.pUser! }
  globalData.actsForEmployer = swaps
}

/** Settles which order-cloud account is at work, and gives its boxes. */
function openOrderCloud(): MenuEntry[] {
  const { PSDD, JSDZ, CXSP, XJZDS } = orderCloud
  const accounts = accountsOf(globalData.loginReply)
  const account = accounts.qorda_yg || accounts.qorda
  if (!account) return []
  const ofEmployee = Boolean(accounts.qorda_yg)
  const boxes = ofEmployee || sameCode(account.d_level, 15) ? [PSDD, CXSP, JSDZ] : [PSDD, JSDZ, CXSP, XJZDS]
  const opens = isUsable(account) && (ofEmployee || sameCode(account.d_level, 15) || sameCode(account.d_level, 13))
  if (isUsable(account)) globalData.cloudAccount = account
  return opens ? boxes : []
}

/**
 * Turns the menu of a log-in into the bottom bar and the boxes of the role's screens, and settles on the way the facts
 * that those screens test. Only the box of certified shops follows later, when the master record has come.
 */
export function takeMenus(menu?: ServerMenuTag[]) {
  if (!menu || !globalData.loginReply) return
  const current = sameSession()
  void askBusiness(provinces => (globalData.businessesByProvince = provinces))
  void quietly(readCampaignCity())

  const { user } = globalData.loginReply
  const masterRecord = isOneOf(user.userType, 'FWS', 'ZDS') ? readMasterRecord(user.userId, user.userType) : undefined
  swapEmployee()

  const reply = globalData.loginReply
  const { userType } = reply.user
  const isManager = roleOf(reply) === 'YWJL'
  globalData.isInHubei = reply.provinceName === '湖北省'
  void askBusiness(provinces => (globalData.ownBusinesses = provinces[reply.provinceName ?? '']))

  const cloudList = openOrderCloud()
  const pricesForCompany = sameCode(reply.fbjg, 1) && userType !== 'ZDS'
  const noTransferPrices = sameCode(reply.userIsJzzyd, 2) && !pricesForCompany
  globalData.publishesPrices = false

  const bar = [tabs.NEWSY]
  if ((userType === 'FWS' || userType === 'ZDS') && !globalData.actsForEmployer) bar.push(tabs.NOTE)
  const top: MenuEntry[] = isManager ? [topRow.SYS, managerOldBatteries] : [topRow.SYS]
  const boxes = { XDCCG: [], HSZX: [], WD: [], ZLDC: [], PTSH: [] } as Record<string, MenuEntry[]>
  const groups: Record<string, [MenuTable, MenuEntry[]]> = {
    SYTOP: [topRow, top],
    XDCCG: [newBattery, boxes.XDCCG],
    HSZX: [recycling, boxes.HSZX],
    WD: [mine, boxes.WD],
    ZLDC: [quality, boxes.ZLDC],
    PTSH: [afterSale, boxes.PTSH],
  }

  for (const { menu_tag: tag, sub_menu: entries } of menu) {
    if (tag === 'WD' && Number(reply.isJxs) > 0) bar.push(tabs.FXS)
    if (tabs[tag]) bar.push(tabs[tag])
    const [table, list] = groups[tag] ?? []
    if (!table || !list || !entries?.length) continue
    for (const { menu_tag: name } of entries) {
      if (tag === 'HSZX' && priceTags.includes(name)) {
        if (name === 'HSJG' || !noTransferPrices) globalData.publishesPrices = true
      } else if (table[name]) list.push({ ...table[name] })
    }
  }
  top.push(topRow.CXSP)

  Object.assign(globalData, {
    tabs: isManager ? tabBar(tabs.NEWSY, tabs.NOTE, tabs.WD) : tabBar(...bar),
    topBoxes: top,
    newBatteryBoxes: isManager ? [manager.XDCKYWJL, manager.CGDDYWJL, manager.SHDDYWJL] : boxes.XDCCG,
    cloudBoxes: isManager ? [manager.PSGZYWJL, managerAfterSale] : cloudList,
    recyclingBoxes: isManager ? [manager.FBHSJG, manager.JDDDYWJL, manager.FQBBYWJL] : boxes.HSZX,
    qualityBoxes: boxes.ZLDC,
    afterSaleBoxes: isManager ? [manager.SPJJYWJL] : boxes.PTSH,
  })

  const showMine = () => {
    const { authAuditStatus, ldAuthAuditStatus } = globalData
    const certified = userType === 'FWS' || sameCode(authAuditStatus, 1) || sameCode(ldAuthAuditStatus, 1)
    globalData.ownBoxes = certified ? [certifiedShop, ...boxes.WD] : boxes.WD
  }
  showMine()
  void masterRecord?.then(() => current() && showMine())
}

/** The two-tab bar of a role, and an empty one for everybody else. */
const twoTabs = (holds: boolean) => void (globalData.tabs = holds ? tabBar(tabs.NEWSY, tabs.WD) : [])
export const showRepTabs = () => twoTabs(roleOf(globalData.loginReply) === 'BFYWY')
export const showEngineerTabs = () => twoTabs(globalData.loginReply?.user?.userType === 'FWGCS')
