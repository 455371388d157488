import { done, no, ok, refused, type Area, type Handler, type Link, type World } from '../practice'
import { dealerById } from '../cloud/people'
import { addPictures, bannersFor } from '../network/banners'
import { popUpPage } from '../network/popUpPage'
import { choosePopUps, popUpChoice, popUpsFor } from '../network/popUps'
import { scans } from '../network/scans'
import type { PracticeUser } from '../users'

const bannersAndPopUps: Handler = ({ fields, origin }, world) => {
  const user = world.users.get(fields.userId)
  if (!user) return no('用户不存在')
  return ok({ ...bannersFor(origin, user.record.userType), ...popUpsFor(world, user, origin) })
}

/** Somebody answered for good, and is not asked again. */
function closePopUp(world: World, user: PracticeUser, which: 'first' | 'second') {
  choosePopUps(world, user, { ...popUpChoice(world, user), [which]: 'none' })
}

const logTap: Handler = ({ fields }, world) => {
  const user = world.users.get(fields.user_id)
  if (user && fields.type === '服务商提醒弹窗') closePopUp(world, user, 'first')
  return ok()
}

const confirmPosition: Handler = ({ call }, world) => {
  const { dealerId, d_lon, d_lat, d_address } = call!
  const user = dealerById(world, dealerId)
  if (!user?.accounts.qorda) return refused('门店不存在')
  if (!Number(d_lon) || !Number(d_lat)) return refused('请选择门店位置')
  Object.assign(user.accounts.qorda, { d_lon_tx: String(d_lon), d_lat_tx: String(d_lat), d_address })
  closePopUp(world, user, 'second')
  return done()
}

const home = (text: string, as: string, page = '/home/pages/newHome'): Link => ({ text, as, page })

export default {
  title: '角色首页',
  start(world: World) {
    addPictures(world)
    world.popUps ??= new Map()
    scans.start(world)
  },
  endpoints: {
    'battery appUserService/queryUserBannerAndPopUp': bannersAndPopUps,
    'battery userService/saveUserClickMenu': () => ok(),
    'battery userService/saveCheckLbtk': logTap,
    'order dealer.frame.dealer/confirmPosition': confirmPosition,
    ...scans.endpoints,
    'practice popups': popUpPage,
  },
  links: [
    { text: '首页弹窗：按账号选择', href: '/practice/popups' },
    home('首页（服务商）', 'provider'),
    home('首页（优店）', 'youdian'),
    home('首页（终端商）', 'shop'),
    home('首页（业务经理）', 'manager'),
    home('首页（业务员）', 'rep'),
    home('首页（服务工程师）', 'engineer'),
    home('首页（账号异常）', 'lostShop'),
    home('服务商合作协议', 'provider', '/home/pages/vlmht'),
    home('上传营业执照', 'provider', '/home/pages/upimg?upimg=1'),
    home('上传身份证', 'provider', '/home/pages/upimg?upimg=2'),
    home('上传全部证件', 'provider', '/home/pages/upimg?upimg=3'),
    home('积分规则（服务商）', 'provider', '/home/pages/rule?type=FWS'),
    home('积分规则（终端商）', 'shop', '/home/pages/rule?type=ZDS'),
    home('城市挑战任务', 'provider', '/home/pages/cstz'),
    home('积分礼品收寄公告', 'provider', '/home/pages/cjgg'),
  ],
  codes: scans.codes,
} satisfies Area
