/*
 * Covers an employer's staff list, the star level of a provider, and the phone steps of a sales
 * account: sending a code, changing the number and registering. A code is put into world.codes by
 * sendCode and checked through codeFits by the later steps, so sending comes first. The set
 * staffWithPoints is written when an employee is saved and read by the list; salesApplicants keeps
 * a number from being registered twice. start must have created both sets before a request
 * arrives.
 */
import { no, ok, type Area, type Handler, type World } from '../../practice'
import { timeText } from '../../replies'
import { addUser, codeFits, makeEmployee, nextUserId, usersByPhone, type PracticeUser } from '../../users'

/**
 * Adds two sets to the shared World type; start gives them their values.
 */
declare module '../../practice' {
  interface World {
    /** The employees who get the points of their warranty cards. */
    staffWithPoints: Set<string>
    /** The phone numbers whose sales account waits for the back office. */
    salesApplicants: Set<string>
  }
}

/**
 * An employee points to its employer through userPid, so another employer's staff stays out of the
 * result.
 */
const staffOf = ({ users }: World, employer: string) =>
  [...users.values()].filter(({ record }) => record.userType === 'YG' && record.userPid === employer)

/**
 * With own given, that user's present number does not count as taken, so it can be saved again
 * unchanged. Without it, a match with any user blocks the number.
 */
const isTaken = (world: World, phone: string, own?: PracticeUser) =>
  phone !== own?.record.userContactPhone && usersByPhone(world, phone).length > 0

/**
 * The search text is looked for in name and phone joined by a space, so a part of either will do.
 * The default empty text matches everybody.
 */
const listStaff: Handler = ({ fields: { userId, dataKey = '' } }, world) =>
  ok(
    staffOf(world, userId)
      .filter(({ record }) => `${record.userContactName} ${record.userContactPhone}`.includes(dataKey))
      .map(({ record }) => ({
        user_id: record.userId,
        user_name: record.userContactName,
        user_phone: record.userContactPhone,
        user_status: String(record.userStatus),
        user_label: world.staffWithPoints.has(record.userId) ? '1' : '-1',
      })),
  )

/**
 * Reached when the request carries userLabel; other requests to the same endpoint go on to the
 * next handler.
 */
function saveStaff(fields: Record<string, string>, world: World) {
  const { vlmUserId, userId, userName, userPhone, userStatus, userLabel, deleteStatus } = fields
  const employer = world.users.get(vlmUserId)
  const former = staffOf(world, vlmUserId).find(({ record }) => record.userId === userId)
  // An empty userId means a new employee. A filled one must belong to this employer, otherwise the
  // request is refused before anything changes.
  if (!employer || (userId && !former)) return no('员工不存在')
  const id = userId || nextUserId(world)
  // Deleting comes before the phone check because it needs no phone number. The id also leaves
  // staffWithPoints, which would otherwise keep an entry for a user that is gone.
  if (deleteStatus === '-1') {
    world.users.delete(id)
    world.staffWithPoints.delete(id)
    return ok()
  }
  if (isTaken(world, userPhone, former)) return no('手机号已存在')
  // Keeps what the former entry has beyond the fields that makeEmployee sets.
  addUser(world, { ...former, ...makeEmployee(employer, id, userName, userPhone, Number(userStatus)) })
  // The label is applied on each save: any value other than 1 takes the points away.
  if (userLabel === '1') world.staffWithPoints.add(id)
  else world.staffWithPoints.delete(id)
  return ok()
}

/** Half a year up to last month, for the sample provider alone. */
const starLevel: Handler = ({ fields }, world) => {
  if (world.users.get(fields.userId)?.account !== 'provider') return ok({ star: 0, starHistory: [] })
  const now = new Date()
  // The position at runs from 0 to 5 and makes the sample figures grow: urgentOrderEffectAve is 0
  // at first, then 200.5 and finally 142.5.
  const starHistory = [1, 2, 2, 3, 3, 4].map((level, at) => {
    // Date carries a month below zero into the year before. In March (month 2) the first row gives
    // 2 + 0 - 6 = -4, which is September of last year, and its addTime falls on 1 October at two
    // o'clock.
    const firstOf = (months: number) => new Date(now.getFullYear(), now.getMonth() + at - months, 1, 2)
    return {
      month: firstOf(6).getMonth() + 1,
      isSpecialize: level > 2 ? 1 : 0,
      zdsCount: 27 + at * 8,
      hyZdsCount: at * 5,
      electroniWarrantyCount: 24 + at * at * 12,
      urgentOrderEffectAve: at && 215 - at * 14.5,
      wdContractCount: at * 12,
      wdContractOverCount: at * (at + 4),
      starLevelShow: level,
      addTime: timeText(firstOf(5).getTime()),
    }
  })
  return ok({ star: 4, starHistory })
}

const saveOpenId: Handler = ({ fields: { userId, wxOpenId, userPhone, code } }, world) => {
  const user = world.users.get(userId)
  if (!user) return no('用户不存在')
  if (!codeFits(world, userPhone, code)) return no('验证码错误')
  // An empty wxOpenId also empties wxPhone, so unbinding clears the pair together. Other fields of
  // the object are kept.
  user.user = { ...user.user, wxOpenId, wxPhone: wxOpenId && userPhone }
  return ok()
}

const sendCode: Handler = ({ fields: { mobile } }, world) => {
  if (isTaken(world, mobile)) return no('该手机号已注册')
  // The range is 100000 to 999999, so the code has six digits without padding. A second request
  // for the same number replaces the first code.
  world.codes.set(mobile, String(Math.floor(Math.random() * 900000) + 100000))
  // The reply does not contain the code; this output is where it can be read.
  console.log(`practice: 短信验证码 ${world.codes.get(mobile)}`)
  return ok()
}

const changeMobile: Handler = ({ fields: { userId, newMobile, code } }, world) => {
  // The id is the one in the sfa account, not the key of world.users, hence the search. Without
  // the check on userId, an absent id would equal the missing id of a user who has no such
  // account.
  const user = [...world.users.values()].find(({ accounts }) => userId && accounts.sfa?.userId === userId)
  if (!user) return no('用户不存在')
  if (!codeFits(world, newMobile, code)) return no('验证码错误')
  // No own user is passed, so the present number is refused as well.
  if (isTaken(world, newMobile)) return no('该手机号已注册')
  user.record.userContactPhone = newMobile
  return ok()
}

const register: Handler = ({ fields: { mobile, code } }, world) => {
  if (!codeFits(world, mobile, code)) return no('验证码错误')
  if (isTaken(world, mobile) || world.salesApplicants.has(mobile)) return no('该手机号已注册')
  // Records the application alone; no user is created in this step.
  world.salesApplicants.add(mobile)
  return ok()
}

/**
 * The ids 601 to 603 follow from the position, so a new company belongs at the end if the others
 * are to keep theirs.
 */
const companies = [
  'Velmora华中销售有限公司',
  'Velmora华北销售有限公司',
  '湖北楚天新能源蓄电池销售服务集团有限公司宜昌分公司',
].map((company_name, at) => ({ company_id: String(601 + at), company_name }))

const pages = '/sfa/pages/myCenter'
/**
 * The keys are the accounts that the links below sign in with, the values their captions.
 */
const centres = {
  provider: '服务商',
  shop: '终端商',
  employee: '员工',
  manager: '业务经理',
  fieldrep: '业务员',
  factory: '工厂员工',
  attendance: '人事',
}

export default {
  title: '工作台与我的',
  after: ['network', 'sales/records'],
  menus: { fieldrep: { NOTE: '', WD: 'XGSJHM' } },
  start(world) {
    // Sets that the world already has are kept, so earlier changes outlive another start.
    world.staffWithPoints ??= new Set(['100102'])
    world.salesApplicants ??= new Set()
  },
  endpoints: {
    'battery appUserService/queryUserStarLevelFws': starLevel,
    'battery appUserService/saveOpenId': saveOpenId,
    'battery appUserService/queryUserYG': listStaff,
    'sfa login/getCodeLogin': sendCode,
    'sfa common/changeMobile': changeMobile,
    'sfa login/getCodeRegister': sendCode,
    'sfa login/register': register,
    'sfa common/queryCompanyList': ({ fields: { name = '' } }) =>
      ok(companies.filter(({ company_name }) => company_name.includes(name))),
  },
  extends: {
    // Only the employer's own list sends the points switch.
    'battery appUserService/saveYG': ({ fields }, world, next) =>
      fields.userLabel ? saveStaff(fields, world) : next(),
  },
  links: [
    ...Object.entries(centres).map(([as, who]) => ({ text: `我的：${who}`, as, page: `${pages}/myCenter` })),
    { text: '员工列表', as: 'provider', page: `${pages}/staffList` },
    { text: '服务商星级', as: 'provider', page: `${pages}/fwsStar` },
    { text: '终端商列表', as: 'provider', page: `${pages}/zdsList2` },
    { text: '终端商列表：代客报修', as: 'provider', page: `${pages}/zdsList2?dkxd=1&type=qualityBattery` },
    { text: '上级供货商', as: 'shop', page: `${pages}/personInfo` },
    { text: '下级客户', as: 'provider', page: `${pages}/personInfo?type=xj` },
    { text: '修改销售账号的手机号', as: 'fieldrep', page: `${pages}/changeMobile` },
    { text: '注册销售账号', href: '/#/sfa/pages/login/register' },
    { text: '选择所属公司', href: '/#/sfa/pages/login/pickCompany' },
  ],
} satisfies Area
