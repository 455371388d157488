import { settings } from '@/app/settings'
import { globalData } from '@/app/globalData'
import type { Navigation } from '@/app/page'
import { pageAt, type PagePath } from '@/app/registry'
import { showToast } from '@/app/ui'
import { isOneOf, isSet } from '@/common/values/codes'
import { openedUserId } from '@/common/trade/masterRecord'
import { picture, type PictureName } from '@/common/pictures/pictures'
import { roleOf, sessionUser } from '@/common/session/current'
import { mine, type MenuEntry } from '@/common/session/menuTable'
import { isEmployee, wholesaleId } from '@/common/session/roles'
import { webAddress } from '@/common/requests/webPage'
import { dial } from '@/platform/dial'
import { factoryBar } from '@/common/session/home'

const box = (title1: string, page: PagePath, drawing: PictureName): MenuEntry => ({
  title1,
  page,
  image: picture(drawing),
})
const punchClock = box('考勤打卡', '/partner/pages/punchClock/index', 'kaoqindaka')
const attendanceRecords = box('考勤记录', '/partner/pages/punchClock/ywjlList', 'kaoqindaka')
const zav = box('ZAV专属活动', '/activity/ZAV/FWS-YWJL', 'zav-icon')
const zavEnd = new Date(2023, 11, 31, 23, 59, 59).getTime()
const assessment = box('优店考核', '/sfa/pages/youdian/examine', 'youdiankaohe')

/** An employee's points are kept on web pages of the order server. */
const pointsPage = (entry: MenuEntry, page: string, more = ''): MenuEntry => ({
  ...entry,
  page: `integralshop/dealer/order/${page}.jsp?dealerlvl=15&businessType=1&unit=jf&${more}`,
  tohtml: true,
})
const employeePoints = [
  pointsPage(mine.WDJF, 'integral'),
  pointsPage(mine.DHJL, 'order_list', 'platform=SELF&'),
  pointsPage(mine.CJDD, 'order_list', 'platform=DRAW&'),
  mine.JFDHSH,
]

const infoTitles = ['基本信息', '收货地址', '电工店统计', '认证店统计', '质保卡统计', '员工管理']
const pointsTitles = ['我的积分', '兑换记录', '抽奖订单', '积分售后']

type Boxes = Partial<Record<'info' | 'points' | 'other', MenuEntry[]>>

function menuBoxes(): Boxes {
  const boxes = (globalData.ownBoxes ?? []).filter(entry => entry?.page)
  return {
    info: boxes.filter(({ title1 }) => infoTitles.includes(title1)),
    points: boxes.filter(({ title1 }) => pointsTitles.includes(title1)),
    other: boxes.filter(({ title1 }) => !infoTitles.includes(title1) && !pointsTitles.includes(title1)),
  }
}

function boxesOfRole(): Boxes {
  const session = globalData.loginReply
  const role = roleOf(session)
  const { userType, kqdk } = session?.user ?? {}
  if (role === 'BFYWY' && isSet(kqdk)) return { info: [punchClock] }
  if (isOneOf(role, 'YWJL', 'FWGCS', 'HSGC-YG')) {
    const info = role === 'YWJL' ? [mine.ZBKTJYWJL] : []
    return { info: userType === 'YWJL' && isSet(kqdk) ? [...info, punchClock] : info }
  }
  if (userType === 'KQDK_XSZL') return { info: [punchClock] }
  if (userType === 'KQDK_RS') return { info: [attendanceRecords] }

  const { info = [], ...rest }: Boxes = isEmployee() ? { points: employeePoints, other: [mine.XGSJHM] } : menuBoxes()
  if (Date.now() < zavEnd && isSet(session?.zavShow) && isOneOf(userType, 'FWS', 'YWJL')) info.push(zav)
  if (userType === 'FWS' && globalData.masterRecord?.userLabel?.includes('优店')) info.push(assessment)
  return { info, ...rest }
}

/** The groups that have boxes. Menu and master record may come after the page, so call it where it is drawn. */
export function menuGroups() {
  const { info = [], points = [], other = [] } = boxesOfRole()
  return [
    { title: '我的信息', entries: info },
    { title: '积分管理', entries: points },
    { title: '其他服务', entries: other },
  ].filter(({ entries }) => entries.length)
}

export function centreBar() {
  if (isOneOf(sessionUser()?.userType, 'KQDK_XSZL', 'KQDK_RS')) return []
  return roleOf(globalData.loginReply) === 'HSGC-YG' ? factoryBar() : globalData.tabs
}

export function openBox({ openPage }: Navigation, { page, title1, tohtml }: MenuEntry) {
  const { user, YGuser, ywjlMap, pUser } = globalData.loginReply ?? {}
  if (tohtml) {
    const id = encodeURIComponent(YGuser?.userId ?? wholesaleId())
    webAddress.set(`${settings.orderBase}${page}userid=${id}&dealerid=${id}`)
    return openPage('/jsIndex/pages/psd')
  }
  if (page === 'call') {
    const phone = title1 === mine.LXYWY.title1 ? ywjlMap?.user_mobile : pUser?.userPhone
    return phone ? dial(phone) : showToast('暂无联系电话')
  }
  const isOwnRecord = page === mine.JBXX.page
  if (isOwnRecord && user?.userType === 'ZDS')
    return openPage('/pages/login/regtext', { nopass: 'true', baseUserInfo: user.userId, zdsbj: 'true' })
  openedUserId.set(user?.userId)
  const address = pageAt(isOwnRecord ? `${page}&fwsbj=true` : page)
  if (address) openPage(address)
}
