/*
 * Gives the practice world its messages and notices. Messages are made once by `addMessageSamples`
 * and kept in the world, while notices are a fixed table from which `noticesOf` builds a user's
 * view on each call, with `readNotices` as the only thing remembered. Links in the messages point
 * at sample jobs and old battery orders, so those must be in the world first. Dates are counted
 * back from now, which keeps the samples from growing old.
 */
import { sampleJoint } from './afterSale/joint'
import { headerOf } from './oldBatteries/orderReplies'
import { sampleOrders as oldBatteryOrders } from './oldBatteries/samples'
import { hoursAgo, type World } from './practice'
import { sampleRepairs } from './repairs/orders'
import { sampleAfterSales, sampleOrders } from './sales/samples'
import { idsOf, userByAccount } from './users'

export interface Message {
  /**
   * Unread samples count from 860001, read ones from 860101.
   */
  msgLogId: string
  /** Whose it is. */
  userId: string
  infoType: number
  msgTitle: string
  msgContent: string
  addTime: string
  /**
   * 0 is unread, 1 is read.
   */
  msgMiniappReadFlag: number
  wxJupmUrl: string
}

declare module './practice' {
  interface World {
    /** The latest first. */
    messages: Message[]
    /** "<user id> <notice id>". */
    readNotices: Set<string>
  }
}

/**
 * The codes are texts, whereas a message has its `infoType` as a number. Types 1 and 2 are missing
 * here because they belong to the notices.
 */
export const categories = [
  ['3', '审核消息', 'menu-jbxx'],
  ['4', '新电池消息', 'menu-xdck'],
  ['5', '旧电回收消息', 'menu-sjd'],
  ['6', '网单消息', 'menu-psdd'],
  ['7', '贸易公司售后消息', 'menu-shd'],
  ['8', '销售公司售后消息', 'menu-cdjc'],
]

/**
 * Keeps the first ten characters, the date without the time.
 */
export const dayBefore = (days: number) => hoursAgo(24 * days).slice(0, 10)

/**
 * The last number is the age in days. `noticesOf` sets no age limit, so it hands out the one from
 * 400 days ago too.
 */
const notices: [infoId: string, infoType: number, title: string, summary: string, days: number][] = [
  // Who reads this one is counted.
  [
    '1146838507368448',
    2,
    '关于2026年春节期间电商网单配送、救援服务及旧电池回收安排的通知，请各服务商、终端商提前备货并保持电话畅通',
    '节日期间照常派单，请安排值班人员。',
    1,
  ],
  ['1146838507368449', 2, '质保卡录入积分翻倍', '本月录入的电子质保卡按双倍计积分。', 4],
  ['1146838507368450', 2, '旧电池回收价格调整', '新价格自下月一日起执行。', 9],
  ['1146838507368461', 1, '系统升级维护公告', '本周六 23:00 至次日 02:00 系统维护，期间暂停下单和扫码入库。', 2],
  ['1146838507368462', 1, '扫码入库支持整箱扫描', '扫描箱码即可一次录入整箱电池。', 30],
  ['1146838507368463', 1, '去年的盘点通知', '已超过一年，列表中不再显示。', 400],
]

/**
 * Whether a notice is read depends on the user: the key joins both ids with a space, and whoever
 * marks one as read has to write it the same way.
 */
export const noticesOf = ({ readNotices }: World, userId: string) =>
  notices.map(([infoId, infoType, infoTitle, infoAbstract, days]) => ({
    infoId,
    infoType,
    infoTitle,
    infoAbstract,
    infoReleaseTime: `${dayBefore(days)} 09:00:00`,
    infoHomePageImg: infoTitle.startsWith('扫码') ? '9141' : '',
    infoDetail:
      `<p>各位合作伙伴：</p><p>${infoAbstract}</p><p><img src="/pictures/sfa/workstation.svg" width="1200"></p>` +
      '<ol><li>请转告门店员工。</li><li>如有疑问，请联系<strong>当地业务经理</strong>。</li></ol>',
    msgMiniappReadFlag: readNotices.has(`${userId} ${infoId}`) ? 1 : 0,
  }))

/** The provider's messages: each kind of link once unread, and once more read, two weeks earlier. */
export function addMessageSamples(world: World) {
  // Stands before the early return, so that a world that already has messages gets its set as
  // well. Neither line touches what is there, so read marks survive a second call.
  world.readNotices ??= new Set()
  if (world.messages) return
  const { userId } = userByAccount(world, 'provider')!.record
  // Throws if the world has no rescue job yet.
  const rescueId = [...world.jobs].find(([, job]) => job.kind === 'rescue')![0]
  // Both days count: `report(1, 1)` covers yesterday alone, `report(2, 7)` the seven days up to
  // yesterday.
  const report = (type: number, days: number) =>
    `11&reportType=${type}&startDate=${dayBefore(days)}&endDate=${dayBefore(1)}`
  // A link begins with the bare number of its `urlType`; the address in front of it is added
  // below.
  const kinds: [infoType: number, title: string, content: string, link: string][] = [
    [3, '终端商待审核', '江汉区万顺轮胎汽修提交了注册资料，请及时审核。', '6&userId=100211&userAuditStatus=1'],
    [3, '终端商审核通过', '洪山区驰加汽车服务中心已成为您的终端商。', '6&userId=100214&userAuditStatus=2'],
    [3, '资料审核结果', '您的基本信息已审核，请查看。', '5&userType=FWS'],
    [3, '证照到期提醒', '请在到期前更新营业执照。', '4'],
    [4, '新订单待接单', '江岸区宏顺汽车维修店向您采购了 4 只电池。', `1&orderId=${sampleOrders.toTake}`],
    [4, '售后单待审核', '江岸区宏顺汽车维修店申请退回 3 只电池。', `2&sfaAfterSaleOrderId=${sampleAfterSales.open}`],
    [4, '终端补货日报', '昨日各终端的质保卡量和建议补货量已生成。', report(1, 1)],
    [4, '终端动销周报', '上周各终端的质保卡量和配送量已生成。', report(2, 7)],
    [4, '库存盘点提醒', '请在月底前完成库存采集。', '8'],
    [5, '旧电订单待收货', '江岸区宏顺汽车维修店向您出售旧电池。', oldBatteryLink(world)],
    [6, '新的配送单', '您有一张配送单，请尽快处理。', '7&dId=700101&zdPhone='],
    [6, '新的救援单', '您有一张救援单，请尽快联系车主。', `7&dId=${rescueId}`],
    [6, '配送单已撤回', '该配送单已由平台撤回。', '7&dId=799999'],
    [8, '联保单待检测', '车主李建国提报了 2 只电池的全国联保，请检测。', `12&jointNo=${sampleJoint.open}`],
    [8, '次电待检测', '江岸区宏顺汽车维修店提报了 2 只次电，请检测。', `9&orderNo=${sampleRepairs.toTest}`],
    [
      7,
      '售后配送单',
      '您有一张售后配送单待处理。',
      `10&userid=${userId}&dId=700101&dealerStatus=1&dealerid=${idsOf(userId).sales}`,
    ],
  ]
  // `isRead` is the flag and also shifts ids and times. The 16 kinds are 1 to 16 hours old when
  // unread and 337 to 352 when read, so the list is the latest first without sorting. A hundred
  // kinds or more would make ids collide.
  world.messages = [0, 1].flatMap(isRead =>
    kinds.map(([infoType, msgTitle, msgContent, link], at) => ({
      msgLogId: String(860001 + 100 * isRead + at),
      userId,
      infoType,
      msgTitle,
      msgContent,
      addTime: hoursAgo(1 + at + isRead * 14 * 24),
      msgMiniappReadFlag: isRead,
      wxJupmUrl: `sfa/pages/login/kong?urlType=${link}`,
    })),
  )
}

/**
 * Reads the order itself, so that the link agrees with it when the samples are made. The link is
 * plain text from then on: a later change of the order's status doesn't reach it.
 */
function oldBatteryLink(world: World) {
  const order = world.outOrders.get(oldBatteryOrders.everyMode)!
  const { outId, outStatus, outRecycleId, outRecycleType, outRecycleNetworkId } = headerOf(world, order)
  return `3&outId=${outId}&outStatus=${outStatus}&sysPlatform=${outRecycleType}&outRecycleId=${outRecycleId}&outRecycleNetworkId=${outRecycleNetworkId}`
}
