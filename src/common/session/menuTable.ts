// A new box needs a row in the table of its group (practice/accounts/menus.ts has the groups), and a drawing in
// public/pictures, "menu-" with its tag in small letters, or a row in `borrowed`.

import { withQuery, type PageAddress } from '@/app/registry'
import { picture, type PictureName } from '@/common/pictures/pictures'

/** A page, a key that the screen knows, a web page of the order server, or empty: the box opens nothing. */
type BoxTarget = PageAddress | 'sys' | 'cxsp' | 'call' | `${'app' | 'integralshop'}/${string}` | ''

/** A box of the home page or of the "my" centre. */
export interface MenuEntry {
  page: BoxTarget
  title1: string
  title2?: string
  menuTag?: string
  image?: string
  /** `page` is a web page of the order server. */
  tohtml?: boolean
  /** The number on the box's badge. */
  pageCount?: number
}

/** An entry of the bottom bar. */
export interface TabEntry {
  page: PageAddress
  text: string
  icon: string
  icon1: string
  icon2: string
  active: boolean
}

export type MenuTable = Record<string, MenuEntry>

type Row = [title1: string, page: BoxTarget, title2?: string]

/** A box shows the drawing named after its tag, but for these, which borrow another box's. */
const borrowed: Record<string, PictureName> = {
  ZDSMJD: 'menu-fwsmjd',
  XDCPS: 'menu-psdd',
  PSSHD: 'menu-shd',
  FWSSJD: 'menu-sjd',
  ZDSSJD: 'menu-sjd',
  ZDSYJHX: 'menu-fwsyjhx',
  ZDSMJDD: 'menu-fwsmjdd',
  ZDSSJDD: 'menu-fwssjdd',
  HSJGJZZYD: 'menu-hsjg',
  SHLB: 'menu-shd',
  ZBKTJZD: 'menu-zbktjfws',
  ZBKTJYWJL: 'menu-zbktjfws',
  ZDSCDBX: 'menu-fwscdbx',
  ZDSWDDD: 'menu-fwswddd',
  ZDSLBDJC: 'menu-fwslbdjc',
  FBHSJG: 'menu-hsjg',
  FQBBYWJL: 'menu-fwsfqbb',
  XDCKYWJL: 'menu-xdck',
  CGDDYWJL: 'menu-cgdd',
  SHDDYWJL: 'menu-shd',
  SPJJYWJL: 'menu-spjj',
}

const boxPicture = (tag: string) => picture(borrowed[tag] ?? (`menu-${tag.toLowerCase()}` as PictureName))

function table(rows: Record<string, Row>, fields: (tag: string, row: Row) => Partial<MenuEntry>): MenuTable {
  return Object.fromEntries(
    Object.entries(rows).map(([tag, row]) => [tag, { page: row[1], title1: row[0], ...fields(tag, row) }]),
  )
}

const box = (tag: string, [, , title2]: Row): Partial<MenuEntry> => ({
  ...(title2 !== undefined && { title2 }),
  image: boxPicture(tag),
  menuTag: tag,
})

export const topRow = table(
  {
    SYS: ['扫一扫', 'sys'],
    CXSP: ['车型适配', 'cxsp'],
    SJD: ['收旧电', '/recycle/pages/batchDeliveryFWS/chooseRecyclers'],
    ZDSMJD: ['卖旧电', withQuery('/recycle/pages/batchDelivery/addOutOrderBatch', { type: 'ZDSMJD' })],
    FWSMJD: ['卖旧电', '/recycle/pages/JZZYDSale/chooseRecyclers'],
    XDCPS: ['新电池配送', withQuery('/sfa/pages/orderTrack/orderTrackList', { home: 'ps' })],
    CGXD: ['采购下单', '/sfa/pages/placeOrder/placeOrder'],
  },
  tag => ({ image: boxPicture(tag) }),
)

export const newBattery = table(
  {
    DKXD: ['代客下单', withQuery('/pages/zdsList/zdsList', { dkxd: 1 }), '限时特惠'],
    CGXD: ['采购下单', '/sfa/pages/placeOrder/placeOrder', '限时特惠'],
    PSDD: ['配送订单', withQuery('/sfa/pages/orderTrack/orderTrackList', { home: 'ps' }), '一站式服务'],
    CGDD: ['采购订单', withQuery('/sfa/pages/orderTrack/orderTrackList', { home: 'cg' }), '一站式服务'],
    SHD: ['售后单', '/sfa/pages/afterSales/afterSalesList', ''],
    SMRK: ['扫码入库', '/sfa/pages/uniqueCode/uniqueCode-list', ''],
    XDCK: ['新电池库', '/sfa/pages/batteryHolder/index', ''],
    PSSHD: ['售后单', '/sfa/pages/batteryHolder/index', ''],
    KCCJ: ['库存采集', '/customerVisit/pages/inventory/inventoryList', ''],
  },
  box,
)

export const recycling = table(
  {
    FWSSJD: ['收旧电', withQuery('/recycle/pages/batchDeliveryFWS/chooseRecyclers', { type: 'FWSSJD' }), '回收旧电池'],
    ZDSSJD: ['收旧电', '/recycle/pages/batchDeliveryFWS/chooseFactory', '回收旧电池'],
    FWSYJHX: ['以旧换新', withQuery('/recycle/pages/batchDeliveryFWS/chooseRecyclers', { New: 1 }), '旧电池换新'],
    FWSMJD: ['卖旧电', '/recycle/pages/JZZYDSale/chooseRecyclers', '卖旧电池'],
    JDK: ['旧电库', '/recycle/pages/oldBatLibraryNew/oldBatLibraryNew', '旧电池库存'],
    LOOKHSJG: ['回收价格', '/recycle/pages/recycleP', '旧电回收价'],
    ZDSMJD: ['卖旧电', withQuery('/recycle/pages/batchDelivery/addOutOrderBatch', { type: 'ZDSMJD' }), '卖旧电池'],
    ZDSYJHX: ['以旧换新', withQuery('/recycle/pages/batchDelivery/addOutOrderBatch', { New: 1 }), '旧电池换新'],
    ZDSMJDD: ['卖旧订单', withQuery('/recycle/pages/batterySale/viewAllSaleList', { type: 'ZDSMJDD' }), '卖旧电'],
    FWSMJDD: ['卖旧订单', '/recycle/pages/batterySale/viewAllSaleList', '卖旧电'],
    FWSSJDD: ['收旧订单', '/recycle/pages/batterRecycle/viewAllList', '回收旧电'],
    ZDSSJDD: ['收旧订单', '/recycle/pages/batterRecycle/viewAllList', '回收旧电'],
    ZYD: ['转运单', '/recycle/pages/transAcc/transAcc', '旧电转运'],
    FWSFQBB: ['废铅报备', withQuery('/recycle/pages/tabBar/batterySale/batterySaleSCZX', { type: 'FWSFQBB' })],
    HSJG: ['发布价格', '/recycle/pages/batterRecycle/modifyRuleTWJL'],
    HSJGJZZYD: ['发布价格', '/recycle/pages/batterRecycle/modifyRuleTWJL'],
  },
  box,
)

/** Tags that name no box: they let the price page show its publish button. */
export const priceTags = ['HSJG', 'HSJGJZZYD']

export const mine = table(
  {
    PSDD: ['配送订单', ''],
    CGDD: ['采购订单', ''],
    HSED: ['回收额度', '/recycle/pages/JZZYDhsed/hsedList'],
    JBXX: ['基本信息', withQuery('/jsIndex/pages/zdsList/zdsSH', { onlysee: true })],
    SHLB: ['售后列表', '/sfa/pages/afterSales/afterSalesList'],
    VLMHY: ['Velmora会员', '/jsIndex/pages/krpd'],
    YGGL: ['员工管理', '/sfa/pages/myCenter/staffList'],
    WDJF: ['我的积分', '/jsIndex/pages/integral/index'],
    DHJL: ['兑换记录', withQuery('/jsIndex/pages/integral/list', { platform: 'SELF' })],
    CJDD: ['抽奖订单', withQuery('/jsIndex/pages/integral/list', { platform: 'DRAW' })],
    JFDHSH: [
      '积分售后',
      'integralshop/dealer/home/integral.service.list.jsp?dealerlvl=15&businessType=1&unit=jf&platform=DRAW&',
    ],
    SHDZ: ['收货地址', withQuery('/sfa/pages/myCenter/addList', { mycenter: true })],
    DZQGL: ['电子券', '/recycle/pages/JZZYDSale/dzqList'],
    LXYWY: ['联系业务员', 'call'],
    LXFWS: ['联系上级服务商', 'call'],
    XGSJHM: ['修改手机号码', '/recycle/pages/myCenter/cPnetx'],
    ZBKTJZD: ['质保卡统计', '/zbk/pages/statistics/index'],
    ZBKTJFWS: ['质保卡统计', '/zbk/pages/statistics/index'],
    ZBKTJYWJL: ['质保卡统计', '/zbk/pages/statistics/indexYWJL'],
    KRQ: ['Karsto券', '/activity/karstoTicket/index'],
    JDBT: ['京东白条', '/partner/pages/jdbt/index'],
  },
  (tag, [, page]) => (page ? { image: boxPicture(tag), tohtml: tag === 'JFDHSH' } : { image: '' }),
)

export const quality = table(
  {
    ZDSCDBX: ['次电报修', '/qualityBattery/pages/batteryRepairs', '轻松提报'],
    FWSCDBX: ['次电报修', '/qualityBattery/pages/batteryRepairs', '轻松提报'],
    DKBX: ['代客报修', withQuery('/qualityBattery/pages/batteryRepairs', { type: 'replace' }), '一键录入'],
    CDJC: ['次电检测', withQuery('/qualityBattery/pages/myOrder', { type: 'orderTest' }), '快速申请'],
    ZDSWDDD: ['我的订单', withQuery('/qualityBattery/pages/myOrder', { type: 'myOrder' }), '申请单明细'],
    FWSWDDD: ['我的订单', withQuery('/qualityBattery/pages/myOrder', { type: 'myOrder' }), '申请单明细'],
    FWSLBDJC: ['联保单检测', '/cloud/pages/joint-guarantee/list', '申请单明细'],
    ZDSLBDJC: ['联保单检测', '/cloud/pages/joint-guarantee/list', '申请单明细'],
  },
  box,
)

export const afterSale = table(
  {
    PTDD: ['配套订单', '/afterSale/pages/afterSaleList/index', '订单配送'],
    SPJJ: ['索赔旧件', '/afterSale/pages/claim/index', '旧件录入'],
  },
  box,
)

export const manager = {
  ...table(
    {
      FBHSJG: ['发布回收价格', '/recycle/pages/batterRecycle/modifyRuleTWJL', ''],
      JDDDYWJL: ['旧电订单', '/recycle/pages/YWJLpage/orderList', ''],
      FQBBYWJL: ['废铅报备', withQuery('/recycle/pages/tabBar/batterySale/batterySaleSCZX', { type: 'YWJLFQBB' }), ''],
      XDCKYWJL: ['新电池库', '/sfa/pages/batteryHolder/index', ''],
      CGDDYWJL: ['采购订单', '/sfa/pages/orderYWJL/orderCG', ''],
      SHDDYWJL: ['售后订单', '/sfa/pages/orderYWJL/orderSH', ''],
      PSGZYWJL: ['配送跟踪', '/home/pages/distribution', '一站式服务'],
    },
    box,
  ),
  ...table({ SPJJYWJL: ['索赔旧件', '/afterSale/pages/claim/spjjywjl'] }, box),
}

/** The manager's second way into the order cloud reports itself under the first one's tag. */
export const managerAfterSale: MenuEntry = {
  ...manager.PSGZYWJL,
  title1: '售后单',
  page: '/home/pages/afterSaleOrder',
  image: boxPicture('SHD'),
}

/** Stands in the manager's top row. */
export const managerOldBatteries: MenuEntry = {
  title1: '旧电订单',
  page: '/recycle/pages/YWJLpage/orderList',
  image: boxPicture('JDDDYWJL'),
}

export const orderCloud = table(
  {
    PSDD: ['配送单', '/cloud/pages/deliver/deliveryItem', '一站式服务'],
    JSDZ: ['结算对账', 'app/wallet/wallet.index.jsp', '限时特惠'],
    CXSP: ['车型适配', 'app/carModels/carSearch.html', '限时特惠'],
    XJZDS: ['下级终端商', withQuery('/cloud/pages/personalList/storeStaffList', { type: 'service' }), '一站式服务'],
  },
  box,
)

export const certifiedShop: MenuEntry = {
  title1: '认证店管理',
  page: '/cloud/pages/psH5/rzd-admin',
  image: picture('renzhengdian'),
  tohtml: false,
}

/** Every box by its tag; where tables share a tag, the later one's box stands. */
export const commonBoxes: MenuTable = {
  ...quality,
  ...newBattery,
  ...recycling,
  ...afterSale,
  ...manager,
  ...orderCloud,
}

export function tab(page: PageAddress, text: string, active: PictureName, inactive: PictureName): TabEntry {
  const [icon1, icon2] = [picture(active), picture(inactive)]
  return { page, text, icon1, icon2, icon: icon2, active: false }
}

export const tabs: Record<string, TabEntry> = {
  NEWSY: tab('/home/pages/newHome', '首页', '1', '01'),
  ZDS: tab('/pages/zdsList/index', '终端商', 'fzimg', 'fz0'),
  FXS: tab('/partner/pages/fxsList/fxsList', '分销商', 'fzimg', 'fz0'),
  WD: tab('/sfa/pages/myCenter/myCenter', '我的', '3', '03'),
  NOTE: tab('/sfa/pages/note/index', '消息', '4', '04'),
}

/** The bar as a fresh home page shows it: the first tab lit. */
export const tabBar = (...entries: TabEntry[]): TabEntry[] =>
  entries.map((entry, at) => (at ? { ...entry } : { ...entry, icon: entry.icon1, active: true }))
