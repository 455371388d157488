import { md5 } from 'js-md5'
import type { MemberAccount, MemberKind } from '@/partner/memberProgramme/accounts'
import { timeText, type Call, type World } from '../practice'
import { makeRecord } from '../samples'
import { idsOf, makeAccounts, practicePassword, userByAccount, usersByPhone, type PracticeUser } from '../users'
import { book } from './purses'

/** A member of the programme. Second-tier wholesalers and dealers are captains, who lead a team. */
export interface Member {
  id: string
  kind: MemberKind
  name: string
  mobile: string
  address: string
  openId: string
  /** The own team of a captain, or the one in which a repair shop was placed. */
  teamId: string
  /** How many batteries a repair shop has sold. */
  sold: number
  /** A wholesaler's application: what was sent, and how far it is. */
  application?: Call
  d_status?: string
  d_why?: string
  /** A dealer's code in the trading system. */
  code?: string
}

interface StoredStore {
  store_id: string
  store_name: string
  province: string
  city: string
  area: string
  detail_address: string
  longitude: string
  latitude: string
}

declare module '../practice' {
  interface World {
    /** By phone number: nobody is a member twice. */
    members: Map<string, Member>
    memberStores: StoredStore[]
  }
}

export const dealerCode = 'JXS8801'
const bonusPerBattery = 2
const rejection = '营业执照照片不清晰，请重新上传'

/** A terminal shop with an order-cloud account, which has not joined the points platform yet. */
export function makeNewcomer(world: World): PracticeUser {
  const provider = userByAccount(world, 'provider')!.record.userId
  const record = makeRecord(
    '100223',
    'ZDS',
    {
      name: '秦朗',
      firm: '武昌区朗行汽车维修店',
      phone: '13800000024',
      district: 420106,
      address: '武昌区中北路 166 号',
    },
    { userLng: '114.338901', userLat: '30.561207', userPid: provider, userRegid: provider },
  )
  const { partner: _partner, ...accounts } = makeAccounts(record, 'HSWD', { d_pid: idsOf(provider).dealer })
  return { account: 'newcomer', note: '还不是 Velmora 会员', record, accounts, menu: 'shop' }
}

const member = (id: string, kind: MemberKind, name: string, mobile: string, more: Partial<Member>): Member => ({
  id,
  kind,
  name,
  mobile,
  address: '湖北省武汉市江汉区青年路 218 号',
  openId: '',
  teamId: '',
  sold: 0,
  ...more,
})

const streets: [name: string, area: string, address: string][] = [
  ['中北路车管家快修店', '武昌区', '中北路 109 号'],
  ['水果湖汽车电器行', '武昌区', '东湖路 28 号'],
  ['徐东大街轮胎服务店', '武昌区', '徐东大街 63 号'],
  ['友谊大道电瓶经营部', '武昌区', '友谊大道 301 号'],
  ['解放大道汽车维修中心', '江岸区', '解放大道 1288 号'],
  ['后湖汽修快修连锁（百步亭花园路与金桥大道交汇处旗舰店）', '江岸区', '金桥大道 77 号汽配城 3 栋 1 层 108-112 号'],
  ['青年路换电瓶', '江汉区', '青年路 308 号'],
  ['常青路汽车美容', '江汉区', '常青路 12 号'],
  ['古田二路修理厂', '硚口区', '古田二路 81 号'],
  ['钟家村汽车服务站', '汉阳区', '鹦鹉大道 26 号'],
  ['光谷车汇维修店', '洪山区', '珞喻路 889 号'],
  ['白沙洲重卡维修', '洪山区', '白沙洲大道 410 号'],
]

/** A dealer with a team of five, a wholesaler without anybody, and stores to work for. */
export function addMembers(world: World) {
  world.memberStores ??= streets.map(([store_name, area, detail_address], at) => ({
    store_id: String(7001 + at),
    store_name,
    province: '湖北省',
    city: '武汉市',
    area,
    detail_address,
    longitude: (114.25 + at * 0.012).toFixed(6),
    latitude: (30.52 + at * 0.009).toFixed(6),
  }))
  const team = { teamId: '8801' }
  world.members ??= new Map(
    [
      member('480001', 'JXS', '欧阳志明', '13900000001', { ...team, code: dealerCode }),
      member('480002', 'EP', '夏宏图', '13900000002', { teamId: '8802', d_status: '1', openId: 'openid-wholesaler' }),
      member('480003', 'EP', '覃顺达', '13900000003', {
        ...{ teamId: '8803', d_status: '2', d_why: rejection, openId: 'openid-rejected' },
        application: {
          companyName: '夷陵区顺达电瓶批发部',
          contactName: '覃顺达',
          areaId: '420506',
          address: '夷陵大道 101 号',
          ...{ lon: '111.326', lat: '30.770', brand: 'Karsto,Orvel', imgId: '9002' },
        },
      }),
      member('480011', 'JS', '李伟', '13900000011', { ...team, sold: 1286 }),
      member('480012', 'JS', '诸葛文轩', '13900000012', {
        ...team,
        sold: 342,
        address: '湖北省武汉市武汉经济技术开发区东风大道与三角湖路交汇处国际汽车配件博览中心二期 B 区 12 栋',
      }),
      member('480013', 'JS', '万顺', '13900000013', { ...team, sold: 57 }),
      member('480014', 'JS', '梁静', '13900000014', { ...team, sold: 12 }),
      member('480015', 'JS', '石磊', '13900000015', team),
    ].map(each => [each.mobile, each]),
  )
}

export function accountOf({ id, kind, name, mobile, openId, teamId, application, d_status, d_why }: Member) {
  const account: MemberAccount = { dealerType: kind, dOpenid: openId, wholesaleId: id, wholesale_id: id }
  if (teamId) account.t_id = teamId
  if (kind === 'JS') return { ...account, w_id: id, w_delete_status: '1', w_contact_name: name }
  const { companyName, contactName, areaId, address, lon, lat, brand, imgId } = application ?? {}
  return {
    ...account,
    d_id: id,
    d_delete_status: '1',
    d_status: d_status ?? '1',
    ...(application && {
      d_why: d_why ?? '',
      d_company_name: companyName,
      d_contact_name: contactName,
      d_contact_mobile: mobile,
      d_area_id: areaId,
      d_address: address,
      d_lon: lon,
      d_lat: lat,
      d_brand: brand,
      d_business_license_img_id: imgId,
    }),
  }
}

/** The user's own account, whether it came with the sign-up or stood before. */
export function shopAccount(world: World, mobile: string): MemberAccount | undefined {
  const found = world.members.get(mobile)
  if (found) return accountOf(found)
  const partner = usersByPhone(world, mobile).find(({ accounts }) => accounts.partner)?.accounts.partner
  return partner && { w_id: partner.wholesaleId, ...partner, dealerType: 'JS', w_delete_status: '1' }
}

/** WeChat knows the person, who may be a member of another kind. */
export function accountByOpenId({ members }: World, openId: string, kind: MemberKind) {
  const found = openId ? [...members.values()].filter(each => each.openId === openId) : []
  const one = found.find(each => each.kind === kind) ?? found[0]
  return one && accountOf(one)
}

/** Signs somebody up whose number a log-in has proved; says why not, or nothing. */
export function join(world: World, call: Call) {
  const { contactName, contactMobile, address, openid, invitor, shareId, teamId } = call
  if (shopAccount(world, contactMobile)) return '该手机号已注册'
  const user = usersByPhone(world, contactMobile)[0]
  if (!user) return '请先登录'
  const { points } = idsOf(user.record.userId)
  const captain = [...world.members.values()].find(({ id }) => id === invitor)
  const added = member(points, 'JS', contactName, contactMobile, {
    address,
    openId: openid,
    teamId: String(teamId).trim() || captain?.teamId || '',
  })
  world.members.set(contactMobile, added)
  user.accounts.partner = accountOf(added)
  world.purses ??= new Map()
  world.purses.set(points, [{ text: '新会员注册', points: 500, time: timeText() }])
  if (shareId) book(world, shareId, `邀请好友注册：${contactName}`, 20)
}

export function logInDealer({ members }: World, { username, password, openId }: Call) {
  const dealer = [...members.values()].find(({ code }) => code && code === username)
  if (!dealer || password !== md5(practicePassword).toUpperCase()) return undefined
  dealer.openId = openId
  return accountOf(dealer)
}

/** A first application, or the corrected one of somebody who was rejected. */
export function apply(world: World, { sid: _sid, optCode: _code, openid, ...application }: Call) {
  const { contactMobile, contactName, address } = application
  const before = world.members.get(contactMobile)
  if (before?.kind === 'JS' || (!before && shopAccount(world, contactMobile))) return '您已注册为技师'
  if (before && before.d_status !== '2') return '您已提交过申请'
  const id = before?.id ?? String(481001 + world.members.size)
  world.members.set(
    contactMobile,
    member(id, 'EP', contactName, contactMobile, {
      ...{ address, application, openId: openid, d_status: '3' },
      teamId: before?.teamId ?? `9${id}`,
    }),
  )
}

/** Decides the latest application; false when none waits. */
export function review({ members }: World, passes: boolean) {
  const waiting = [...members.values()].filter(({ d_status }) => d_status === '3').at(-1)
  if (!waiting) return false
  Object.assign(waiting, { d_status: passes ? '1' : '2', d_why: passes ? '' : rejection })
  return true
}

export function teamOf({ members }: World, teamId: string) {
  const team = [...members.values()]
    .filter(each => each.kind === 'JS' && teamId.trim() && each.teamId === teamId)
    .sort((one, other) => other.sold - one.sold)
  const sold = team.reduce((total, each) => total + each.sold, 0)
  return {
    dealerTeam: { tMembers: team.length, tZbk: sold, tBonus: sold * bonusPerBattery },
    dealerWorkerList: team.map(each => ({
      w_contact_name: each.name,
      w_contact_mobile: each.mobile,
      w_address: each.address,
      w_bonus: each.sold * bonusPerBattery,
      w_zbk: each.sold,
    })),
  }
}
