/*
 * Answers a dealer's requests about its staff, its sub-dealers and a single person's profile from
 * the in-memory world. Lists come from the people helpers and are narrowed by holds. Adds, updates
 * and deletes pass through changeStaff, which looks up the dealer and the employee before it calls
 * write or the delete step. Changes go straight into world.users and the account objects, so later
 * requests work on the changed data.
 */
import { sameCode } from '@/common/values/codes'
import { done, refused, type Area, type Handler, type Link, type World } from '../../practice'
import { dealerById, personById, personRow, staffOf, subProviderRow, subProvidersOf } from '../../cloud/people'
import { areaFields } from '../../samples'
import { addUser, idsOf, makeEmployee, nextUserId, usersByPhone, type PracticeUser } from '../../users'

/**
 * An empty or absent text is contained in any string, so a blank search lets every row through. A
 * null value counts as empty text, not as the word null.
 */
const holds = (text: unknown, ...values: unknown[]) =>
  values.some(value => String(value ?? '').includes(String(text ?? '').trim()))

const listStaff: Handler = ({ call }, world) =>
  done(
    staffOf(world, call!.uPid)
      .map(user => personRow(world, user))
      .filter(({ userTrueName }) => holds(call!.userName, userTrueName)),
  )

const listSubProviders: Handler = ({ call }, world) =>
  done(
    subProvidersOf(world, call!.dPid)
      .map(subProviderRow)
      .filter(({ dCompanyName, dNameRemark }) => holds(call!.keyWords, dCompanyName, dNameRemark)),
  )

/** Writes a staff member of a dealer; `former` is the one that it replaces. */
function write(world: World, dealer: PracticeUser, member: Record<string, unknown>, former?: PracticeUser) {
  const { userName, userMobile, userStatus, userSex, userImgId } = member
  const [owner] = usersByPhone(world, String(userMobile))
  // Identity decides: an employee may keep its own number, while a number held by someone else is
  // refused before anything is written.
  if (owner && owner !== former) return refused('手机号已存在')
  // An update keeps the former id; a fresh one is drawn when there is no former employee.
  const id = former?.record.userId ?? nextUserId(world)
  const user = makeEmployee(dealer, id, String(userName), String(userMobile), Number(userStatus))
  Object.assign(user.accounts.qorda_yg || {}, { user_sex: String(userSex), user_img_id: userImgId })
  // New fields win over former ones, and whatever makeEmployee does not set is carried over. The
  // merge is shallow, so the accounts object comes whole from the new user.
  addUser(world, { ...former, ...user })
  return done()
}

/**
 * The former employee is optional because an add may have none.
 */
type Change = (world: World, dealer: PracticeUser, member: Record<string, unknown>, former?: PracticeUser) => unknown

/** Hands a change the dealer and the staff member that it names. */
const changeStaff =
  (isNew: boolean, change: Change): Handler =>
  ({ call }, world) => {
    const dealer = dealerById(world, call!.dId)
    // One request changes one employee: entries after the first are ignored.
    const [member] = call!.userArray
    // The request names the employee by the dealer-side id that idsOf derives from the record's
    // id, so the record's own id cannot be compared directly. The search stays within this
    // dealer's staff.
    const former = staffOf(world, call!.dId).find(({ record }) =>
      sameCode(idsOf(record.userId).dealerUser, member.userId),
    )
    // An add may go on without a former employee. An update or delete without one is refused, and
    // so is any change for an unknown dealer.
    return dealer && (isNew || former) ? change(world, dealer, member, former) : refused('员工不存在')
  }

const profile: Handler = ({ call }, world) => {
  const user = personById(world, call!.userId)
  if (!user) return done()
  const { record } = user
  // The length of the name picks the sample: 16 characters or more give the filled-in shop with
  // two areas, 15 or fewer the sparse one with an empty area list.
  const isLarge = record.userRecordName!.length > 15
  return done({
    dealerInfo: {
      ...subProviderRow(user),
      userName: record.userContactName,
      dlLevelName: isLarge ? '二级服务商' : '三级服务商',
      dStoreNo: `M${record.userId}`,
      dStoreImg1: '9001',
      dStoreImg2: '',
      dStoreImg3: isLarge ? '9002' : '',
      dStoreLight: isLarge ? '1' : '0',
      dStoreWidth: '6.5',
      dStoreHeight: '1.2',
      dStoreTie: isLarge ? '汽车电瓶 24小时上门救援 更换 检测 旧电瓶回收' : '汽车电瓶',
      dStoreSize: '2.4×0.8',
      dAreaId: record.userAreaId,
      dAddress: record.userAddress,
      dBusinessRange: '汽车维修,道路救援,洗车',
      dBusinessRangeDesc: isLarge ? '工程机械与农用车电瓶' : '',
    },
    userInfo: { userImgId: 0 },
    dealerAreaInfoStr: isLarge
      ? [
          [{ maxArea: '华中区', pro: '湖北省', city: ['襄阳市', '十堰市', '随州市', '神农架林区'] }],
          [{ maxArea: '华中区', pro: '河南省', city: ['南阳市'] }],
        ]
      : [],
  })
}

const saveRemark: Handler = ({ call }, world) => {
  // An unknown dealer and a dealer without this account end in the same refusal.
  const account = dealerById(world, call!.dId)?.accounts.qorda
  if (!account) return refused('服务商不存在')
  account.d_name_remark = call!.dNameRemark
  return done()
}

const areaParents: Handler = ({ call }) => {
  const { provinceName, cityName, districtName } = areaFields(Number(call!.areaId))
  return done({ provinceName, cityName, areaName: districtName })
}

const link = (text: string, page: string, as = 'topdealer'): Link => ({
  text,
  as,
  page: `/cloud/pages/personalList/${page}`,
})
/**
 * The dealer-side form of the id, which is what changeStaff compares with.
 */
const twin = idsOf('100134').dealerUser

export default {
  title: '结算与员工',
  after: ['delivery', 'wallet/settlement'],
  start(world) {
    const woman = world.users.get('100134')?.accounts.qorda_yg
    // Sets the value just where none is present, so one that was saved earlier stays.
    if (woman) woman.user_sex ??= '2'
  },
  endpoints: {
    'order dealer.frame.dealer/getNetWorkUserListByPidNoPage': listStaff,
    'order dealer.frame.dealer/queryDealerListNoPage': listSubProviders,
    'order dealer.frame.dealer/addNetworkUser': changeStaff(true, write),
    'order dealer.frame.dealer/updateNetworkUser': changeStaff(false, write),
    'order dealer.frame.dealer/deleteNetworkUser': changeStaff(false, (world, _dealer, _member, former) => {
      // The assertion holds because changeStaff(false, ...) refuses the request when it finds no
      // former employee.
      world.users.delete(former!.record.userId)
      return done()
    }),
    'order dealer.frame.dealer/getNetworkUserInfoByUserId': profile,
    'order dealer.frame.dealer/updateDealerNameRemarkByDid': saveRemark,
    'order auto.frame.base/queryAreaParentByAreaId': areaParents,
  },
  links: [
    link('下级终端商', 'storeStaffList?type=service'),
    link('下级终端商资料', `jxsDetail?userId=${idsOf('100138').dealerUser}`),
    link('门店员工', 'storeStaffList?type=staff'),
    link('搜索门店员工', 'searchList?type=staff'),
    link('搜索下级终端商', 'searchList'),
    link('新增门店员工', 'storeStaff?type=add'),
    link('门店员工资料', `storeStaff?type=detail&name=李伟&userId=${twin}`),
    link('员工本人的资料', 'storeStaff?type=baseInfo', '100134'),
  ],
} satisfies Area
