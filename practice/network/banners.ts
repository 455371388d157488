import type { SessionUser } from '@/common/session/records'
import type { World } from '../practice'
import { svgFile } from '../svgFile'

/** What the role home shows in its carousel and among its campaigns. */
const drawn = {
  积分规则: '#d8342b',
  城市挑战任务: '#c2410c',
  积分礼品收寄公告: '#0f766e',
  上传证件照片: '#1d4ed8',
  订货活动: '#b45309',
  锂电激活: '#4d7c0f',
  终端商调查问卷: '#7e22ce',
  质保卡统计: '#0369a1',
  Orvel以旧换新: '#1330b7',
  ZV以旧换新: '#ff780a',
  Karsto以旧换新: '#f44848',
  Karsto以旧换新券奖励: '#be185d',
  ZAV专项活动: '#111827',
  会员礼包: '#b91c1c',
  城市挑战: '#c2410c',
  积分抽奖: '#a21caf',
  Karsto券: '#be123c',
  终端商签约: '#1e40af',
  Karsto红人课堂: '#b45309',
  电商业务服务商招募: '#9f1239',
  网单时效PK: '#c9231a',
  抖音团购券核销: '#0f172a',
  认证店质保卡奖励: '#a16207',
  乘用车电池Karsto币奖励: '#0e7490',
  驻车空调活动: '#0e7490',
  营运车专营活动: '#b3141b',
  船用电池订货: '#0f4c81',
  船用电池兑奖: '#1d6fa5',
  船用电池活动统计: '#0f4c81',
  ZV以旧换新券奖励: '#ff780a',
}

/**
 * Banners name their picture by this type, so a name that isn't drawn fails to compile and
 * `indexOf` below always finds one.
 */
export type Drawn = keyof typeof drawn

/** The words stay readable where a small tile shows only the middle of the picture. */
export function drawing(caption: string, colour: string, width: number, height: number) {
  // Estimates the caption's width in units of the font size: 0.62 for a sign below "~", such as a
  // Latin letter or a digit, and 1 for the rest. 网单时效PK comes to 5.24.
  const ems = [...caption].reduce((sum, sign) => sum + (sign < '~' ? 0.62 : 1), 0)
  // Fits the caption into nine tenths of the middle part, which is at most 1.45 times as wide as
  // the picture is high. At 700 by 300 that is 435, of which 391.5 are used: eight Chinese
  // characters get size 49, while seven would get 56 and are held at 54.
  const size = Math.min(54, Math.round((Math.min(width, height * 1.45) * 0.9) / ems))
  return (
    `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}"><rect width="${width}" height="${height}" fill="${colour}"/>` +
    `<circle cx="${width * 0.86}" cy="${height * 0.2}" r="${width * 0.22}" fill="#fff" opacity=".12"/>` +
    `<circle cx="${width * 0.1}" cy="${height * 0.95}" r="${width * 0.18}" fill="#fff" opacity=".1"/>` +
    `<text x="${width / 2}" y="${height / 2 + 20}" font-size="${size}" font-weight="bold" fill="#fff" text-anchor="middle" font-family="sans-serif">${caption}</text></svg>`
  )
}

const names = Object.keys(drawn) as Drawn[]
/**
 * 92 for wide or 93 for tall, then the position in two digits: 订货活动 is the fifth, so its files are
 * 9205 and 9305.
 */
const fileId = (name: Drawn, shape: 'wide' | 'tall') =>
  `${shape === 'wide' ? 92 : 93}${String(names.indexOf(name) + 1).padStart(2, '0')}`

/**
 * Gives just the address; the picture is there once `addPictures` has run for the world.
 */
export const pictureOf = (origin: string, name: Drawn, shape: 'wide' | 'tall' = 'wide') =>
  `${origin}/battery/DownFileServlet?id=${fileId(name, shape)}`

export function addPictures({ files }: World) {
  // Files go by service and id, as in "battery 9205", and not by the whole address. Running it
  // again replaces them with the same drawings.
  const keep = (file: string, picture: string) => files.set(file, svgFile(picture))
  for (const name of names) {
    keep(`battery ${fileId(name, 'wide')}`, drawing(name, drawn[name], 700, 300))
    keep(`battery ${fileId(name, 'tall')}`, drawing(name, drawn[name], 658, 889))
  }
}

/**
 * What an entry may set by itself. `bannerUrl` isn't among it, since that follows from the
 * picture.
 */
interface Banner {
  name: string
  path: string
  menuTag?: string
}

/**
 * Shops (ZDS) and providers (FWS) get campaigns of their own; other users see only the banners
 * common to all.
 */
export function bannersFor(origin: string, userType: SessionUser['userType']) {
  // `more` is spread last, so a banner can go by another name than the one its picture is found by
  // and shows as caption.
  const pictured = (picture: Drawn, path: string, more: Partial<Banner> = {}) => ({
    name: picture,
    path,
    bannerUrl: pictureOf(origin, picture),
    ...more,
  })
  // A shop orders in the brand's promotion; a provider chooses among all of them, and then a shop.
  const tradeIn = (promotionId: string) =>
    userType === 'ZDS'
      ? `/sfa/pages/placeOrder/placeOrderHd?id=${promotionId}`
      : '/sfa/pages/placeOrder/placeOrderHdFWS'
  // Unlike `tradeIn`, this passes the id on for everybody; whoever isn't a shop gets the
  // provider's page.
  const vouchers = (campaignId: string) => `/activity/oldForNew/${userType === 'ZDS' ? 'zds' : 'fws'}?id=${campaignId}`
  // Functions, so that only the list of the user at hand is built.
  const campaigns = {
    ZDS: () => [
      pictured('营运车专营活动', '/activity/engine-orvel/index'),
      pictured('ZAV专项活动', '/activity/ZAV/index'),
      pictured('抖音团购券核销', '/activity/DY/krqList'),
      pictured('Karsto红人课堂', '/activity/redskinsClass/list'),
      pictured('认证店质保卡奖励', '/activity/20231214/index'),
      pictured('乘用车电池Karsto币奖励', '/activity/ZAV/krb'),
      pictured('驻车空调活动', '/activity/parkingAirConditioner/indexZDS'),
      pictured('船用电池订货', '/activity/marineBattery/index'),
      pictured('船用电池兑奖', '/activity/marineBattery/conversion'),
    ],
    FWS: () => [
      pictured('营运车专营活动', '/activity/engine-orvel/detail'),
      pictured('ZAV专项活动', '/activity/ZAV/FWS-ZDS'),
      pictured('网单时效PK', '/citypk/pages/index', { name: 'Karsto集团网单时效PK' }),
      pictured('驻车空调活动', '/activity/parkingAirConditioner/indexFWS'),
      pictured('电商业务服务商招募', '/activity/netBill/index'),
      pictured('船用电池活动统计', '/activity/marineBattery/statistics'),
    ],
  }
  // TypeScript carries this check over to `campaigns[userType]` below, which has no entry for
  // other users. With it a shop gets 14 entries in `bannerList2` and a provider 11; without it
  // there are 5.
  const buys = userType === 'ZDS' || userType === 'FWS'
  // The paths come in several forms: pages of the app, some with a query, bare words such as
  // "hdxd", and a .jsp address. Whoever opens a banner has to tell them apart.
  return {
    bannerList: [
      pictured('Orvel以旧换新', tradeIn('7104'), { name: 'Orvel' }),
      ...(buys ? [pictured('订货活动', 'hdxd')] : []),
      pictured('锂电激活', '', { menuTag: 'LDJH' }),
      pictured('终端商调查问卷', '/home/pages/webView'),
      pictured('质保卡统计', 'app/electronicWarranty/warranty.statistics.sixmonth.jsp'),
      pictured('积分规则', `/home/pages/rule?type=${userType}`),
      pictured('城市挑战任务', '/home/pages/cstz'),
      pictured('积分礼品收寄公告', 'cjgg'),
      pictured('上传证件照片', '/home/pages/upimg?upimg=3'),
    ],
    bannerList2: [
      pictured('Orvel以旧换新', tradeIn('7104')),
      pictured('ZV以旧换新', tradeIn('7103')),
      pictured('Karsto以旧换新', tradeIn('7101')),
      pictured('Karsto以旧换新券奖励', vouchers('7102')),
      pictured('ZV以旧换新券奖励', vouchers('7108')),
      ...(buys ? campaigns[userType]() : []),
    ],
  }
}
