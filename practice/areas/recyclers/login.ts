/*
 * Handles log-in, registration, password reset and change of identity for recycling accounts. One
 * mobile number may hold several accounts, one per platform, so most handlers start from the
 * accounts of a number. A log-in that finds several returns the identities, and changeUser then
 * switches to one of them. Registration leaves an account with status '-4' and no company, which
 * counts as unfinished until its enterprise record is submitted. Passwords and accepted codes are
 * kept in the world and must be set up by start before a log-in.
 */
import type { BatteryAccount } from '@/common/session/records'
import { companies, makeRecyclingUser, sampleUnits, unitOf } from '../../oldBatteries/units'
import { no, ok, type Area, type Handler, type World } from '../../practice'
import {
  accountsByMobile,
  identitiesOf,
  passwordFits,
  recyclingAccountOf,
  sampleLogins,
  setPassword,
  sharedMobile,
} from '../../recyclers/logins'
import { recyclerCompanies } from '../../recyclers/parties'
import { addRecyclingUser, codeFits, idsOf, nextUserId, tokenOf, type RecyclingUser } from '../../users'

/**
 * The user name is taken from the mobile number in a copy, so the stored account is not altered.
 */
const accountReply = (account: BatteryAccount) => ok({ ...account, username: account.userMobile })

const logIn: Handler = ({ fields: { username, landingType, checkCode, password } }, world) => {
  const accounts = accountsByMobile(world, username)
  if (!accounts.length) return no('该账号未注册')
  // Landing type '3' logs in with a code, other types with a password. One fitting account is
  // enough for the password.
  if (landingType === '3') {
    const pair = `${username} ${checkCode}`
    // A pair of number and code that was accepted once is remembered, so it logs in again even if
    // codeFits no longer accepts it.
    if (!world.acceptedCodes.has(pair) && !codeFits(world, username, checkCode)) return no('验证码错误')
    world.acceptedCodes.add(pair)
  } else if (!accounts.some(({ userId }) => passwordFits(world, userId, password))) return no('账号或密码错误')
  // Status 101 tells the client to let the user choose; with a single account that account is
  // returned directly.
  return accounts.length > 1 ? { status: 101, data: identitiesOf(world, username) } : accountReply(accounts[0])
}

const changeUser: Handler = ({ fields, userId }, world) => {
  // The first id is the caller's own, the second the one asked for.
  const [caller, wanted] = [userId, fields.userId].map(id => recyclingAccountOf(world, id))
  if (!caller) return no('登录已过期，请重新登录')
  // Switching works between accounts with the same mobile number; a different number is answered
  // like a missing account.
  return wanted && wanted.userMobile === caller.userMobile ? accountReply(wanted) : no('账号不存在')
}

const newPassword: Handler = ({ fields: { mobile, mobileVerifyCode, newPassword } }, world) => {
  if (!accountsByMobile(world, mobile).length) return no('当前用户不存在')
  if (!codeFits(world, mobile, mobileVerifyCode)) return no('验证码错误')
  // The password is set for the number, not for one chosen account.
  setPassword(world, mobile, newPassword)
  return ok()
}

const ownAccount = (world: World, mobile: string, platform: string) =>
  accountsByMobile(world, mobile).find(account => account.sysPlatform === platform)

/** A registration that never got its enterprise record can be made again. */
const isUnfinished = (account: BatteryAccount) => String(account.userStatus) === '-4'

const checkMobile: Handler = ({ fields: { mobile, sysPlatform } }, world) => {
  const own = ownAccount(world, mobile, sysPlatform)
  // Status 103 means that the number already has this role. The text differs for an unfinished
  // registration, which registerUser lets the user repeat.
  if (own) return no(isUnfinished(own) ? '此手机号已存在' : '此手机号已注册该角色，请直接登录', { status: 103 })
  // Status 102 asks whether to go on: a number registered as HSWD gets it when checked for SCZX. A
  // number with no account gets a plain ok.
  return accountsByMobile(world, mobile).length ? no('此手机号已注册其他角色，是否继续注册？', { status: 102 }) : ok()
}

/**
 * Status '-4' and the empty company id mark the account as registered without an enterprise
 * record; isUnfinished tests the status.
 */
const newAccount = (userId: string, sysPlatform: string, userMobile: string): BatteryAccount => ({
  token: tokenOf(userId),
  userId,
  userCompanyId: '',
  userStatus: '-4',
  sysPlatform,
  userMobile,
})

const registerUser: Handler = ({ fields: { mobile, mobileVerifyCode, password, platform } }, world) => {
  // Just these three roles can be registered here, so drivers and other platforms are refused
  // before the code is checked.
  if (!['HSWD', 'SCZX', 'JZZYD'].includes(platform)) return no('请选择注册角色')
  if (!codeFits(world, mobile, mobileVerifyCode)) return no('验证码错误')
  const own = ownAccount(world, mobile, platform)
  if (own && !isUnfinished(own)) return no('此手机号已注册该角色，请直接登录')
  // An unfinished account is taken up again with its user id and token, so repeating a
  // registration adds no second account for the role.
  const battery = own ?? newAccount(nextUserId(world), platform, mobile)
  if (!own) addRecyclingUser(world, { battery })
  // This runs for a resumed registration too, so the password entered last counts.
  setPassword(world, mobile, password)
  return accountReply(battery)
}

function sampleAccounts(world: World): RecyclingUser[] {
  const ids = sampleLogins
  // The sample outlet is the template for the accounts below, which replace just the fields in
  // which they differ.
  const outlet = sampleUnits().find(unit => unit.id === companies.outlet)!
  const provider = unitOf(world, companies.provider)!
  function inState(userId: string, userStatus: string, name: string, contact: string, mobile: string) {
    // Each account gets the company id derived from its own user id, so the samples do not share
    // the outlet's record.
    const { battery } = makeRecyclingUser(userId, { ...outlet, id: idsOf(userId).company, name, contact, mobile })
    // The status is set last to override the one that makeRecyclingUser gives.
    return { ...battery, userStatus }
  }
  // The three identities share one mobile number, which makes a log-in with it return the choice
  // of identities.
  function identity(userId: string, platform: string, id: string, name: string) {
    const unit = { ...outlet, id, platform, name, contact: '孙海涛', mobile: sharedMobile }
    return { ...makeRecyclingUser(userId, unit).battery, username: sharedMobile }
  }
  return [
    {
      account: 'newParty',
      note: '已注册，还没有提交企业信息',
      battery: { ...newAccount(ids.unregistered, 'HSWD', '13800000121'), userTrueName: '钱小军' },
    },
    {
      account: 'waitingParty',
      note: '企业信息审核中',
      battery: inState(ids.underReview, '1', '汉阳区顺发废旧电池回收网点', '冯顺发', '13800000122'),
    },
    {
      account: 'rejectedParty',
      note: '企业信息被驳回',
      battery: inState(ids.rejected, '-2', '洪山区永安废旧电池回收网点', '邓永安', '13800000123'),
    },
    {
      account: 'lockedParty',
      note: '档案被锁定',
      battery: inState(ids.locked, '-3', '蔡甸区宏达废旧电池回收网点', '曹宏达', '13800000124'),
    },
    {
      account: 'identities',
      note: '在回收登录页登录后可选回收网点或授权回收商，另有司机身份',
      battery: identity(ids.severalOutlet, 'HSWD', outlet.id, outlet.name),
    },
    { battery: identity(ids.severalRecycler, 'SQHSS', idsOf(ids.severalRecycler).company, '武汉海涛再生资源有限公司') },
    { battery: identity(ids.severalDriver, 'SCZX_SJ', provider.id, provider.name) },
  ]
}

const pages = '/recycle/pages'

export default {
  title: '回收账号与授权回收商',
  after: ['oldBatteries', 'recyclers/orders'],
  accounts: sampleAccounts,
  start(world) {
    // Passwords and codes from an earlier start are kept.
    world.recyclingPasswords ??= new Map()
    world.acceptedCodes ??= new Set()
    // The recycler identity needs an authorisation by the dealer; an existing one, with its
    // credit, is not overwritten.
    if (!world.authorisations.has(sampleLogins.severalRecycler))
      world.authorisations.set(sampleLogins.severalRecycler, { dealerId: recyclerCompanies.dealer, credit: 0 })
  },
  endpoints: {
    'battery loginService/login': logIn,
    'battery loginService/queryUserOtherPlatform': ({ fields, userId }, world) =>
      userId ? ok(identitiesOf(world, fields.username)) : no('登录已过期，请重新登录'),
    'battery loginService/changeUser': changeUser,
    'battery loginService/checkMobileExists': ({ fields }, world) =>
      fields.mobile ? ok(accountsByMobile(world, fields.mobile).length > 0) : no('手机号不能为空'),
    'battery loginService/getNewPassword': newPassword,
    'battery loginService/checkMobile': checkMobile,
    'battery loginService/registerUser': registerUser,
  },
  extends: {
    'battery loginService/getVerifyCode': ({ fields: { type, mobile } }, world, next) =>
      ['battery_login', 'battery_forget_password'].includes(type) && !accountsByMobile(world, mobile).length
        ? no('该手机号未注册')
        : next(),
  },
  // The identity lists are read when the links are built, so they show the accounts that share the
  // number at that time.
  links: world => [
    { text: '回收登录页', href: `/#${pages}/login/login` },
    { text: '回收启动页', href: `/#${pages}/index/index` },
    {
      text: '选择身份',
      as: 'identities',
      page: `${pages}/login/selectUser`,
      handOver: { longinUserList: identitiesOf(world, sharedMobile) },
    },
    {
      text: '切换身份',
      as: 'identities',
      page: `${pages}/login/selectUser?type=1`,
      handOver: { longinUserList: identitiesOf(world, sharedMobile) },
    },
    { text: '忘记密码', href: `/#${pages}/login/forgetPw` },
    { text: '重置密码', href: `/#${pages}/login/password?phone=13800000072` },
    { text: '回收注册：选择角色', href: `/#${pages}/register/regUser` },
    { text: '回收注册', href: `/#${pages}/register/register?type=HSWD` },
    { text: '废铅回收协议', href: `/#${pages}/register/regxieyi` },
  ],
} satisfies Area
