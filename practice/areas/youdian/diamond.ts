/*
 * Keeps the applications of shops to become diamond shops in `world.diamondShops`, beside the user
 * records they belong to. `save` files one in state '0', `confirm` takes it out of that state for
 * the shop, and `decide` turns '1' into '3' or '2'. After '2' the provider may file again through
 * `save`. `applicationRow` merges both sources for reading, and `login` reports an application
 * that still waits for its shop.
 */
import type { DiamondApplication } from '@/partner/diamondShops/records'
import { cutPage, no, ok, type Area, type Extension, type Handler, type Link, type World } from '../../practice'
import { found } from '../../network/shops'
import { areaFields } from '../../samples'
import { isCount, partsOf } from '../../sales/answer'
import { userByAccount, type PracticeUser } from '../../users'
import { filmIds } from '../../youdian/programme'

/** What stands beside the shop's own record. */
type Application = Pick<
  DiamondApplication,
  | 'birthdayDate'
  | 'anniversaryMonth'
  | 'signBatteryCount'
  | 'agreementImgId'
  | 'shopInsideVideo'
  | 'shopOutsideVideo'
  | 'checkRemark'
> & {
  /**
   * The map is keyed by user id, but `confirm` finds an application by this id.
   */
  id: string
  /**
   * '0' waits for the shop, '1' for the department, '2' was returned and '3' has passed.
   */
  userAuditStatus: string
  /** Place and photos, where the application has others than the shop's record. */
  own?: Partial<DiamondApplication>
}

declare module '../../practice' {
  interface World {
    /** The applications for diamond shops, by the shop's user id. */
    diamondShops: Map<string, Application>
  }
}

const reason = '协议第二页未盖章，请补充盖章后重新拍摄上传'

function addApplications(world: World) {
  const states: [userId: string, state: number, checkRemark?: string][] = [
    [userByAccount(world, 'remindedShop')!.record.userId, 0],
    ['100212', 1],
    ['100214', 1],
    ['100215', 2, reason],
    ['100217', 3],
    ['100221', 3],
  ]
  // `??=` keeps a map that is already there, so applications filed earlier are not overwritten.
  // The position sets the sample figures: the third entry, at 2, gets id '8803' and a
  // `signBatteryCount` of 480.
  world.diamondShops ??= new Map(
    states.map(([userId, state, checkRemark = ''], at) => [
      userId,
      {
        id: String(8801 + at),
        userAuditStatus: String(state),
        birthdayDate: '05-07',
        anniversaryMonth: 10,
        signBatteryCount: 240 + at * 120,
        agreementImgId: '9003,9002',
        shopInsideVideo: filmIds.outside,
        shopOutsideVideo: filmIds.inside,
        checkRemark,
      },
    ]),
  )
}

const namesOf = (areaId: unknown) => {
  const { provinceName, cityName, districtName } = areaFields(Number(areaId))
  return [provinceName, cityName, districtName]
}

/**
 * The record's `userAuditStatus` is left out, since the two rows built on this fill that name from
 * different sources.
 */
function shopFields({ record }: PracticeUser) {
  const { userId, userRecordNo, userRecordName, userContactName, userContactPhone, userAddress } = record
  const { userAreaId, userDoorImgId, userLicenseImgId, userLng, userLat } = record
  return {
    ...{ userId, userRecordNo, userRecordName, userContactName, userContactPhone, userAddress },
    ...{ userAreaId, userDoorImgId, userLicenseImgId, userLng, userLat },
  }
}

function applicationRow({ diamondShops }: World, user: PracticeUser) {
  // The shop must have an application, as destructuring undefined throws; `detail` tests for it
  // first.
  const { own, ...application } = diamondShops.get(user.record.userId)!
  // What the application holds in `own` wins over the shop's record, and the area path is made
  // from the merged area.
  const shop = { ...shopFields(user), ...own }
  return { ...shop, aNamePath: namesOf(shop.userAreaId).join('-'), ...application }
}

const shopsBelow = ({ users }: World, userId: string) =>
  [...users.values()].filter(({ record }) => record.userType === 'ZDS' && String(record.userPid) === userId)

const list: Handler = ({ fields }, world) => {
  // What waits for the shop stands with what waits for the audit.
  const states = fields.userAuditStatusApp === '1' ? ['0', '1'] : [fields.userAuditStatusApp]
  const rows = shopsBelow(world, fields.userPid)
    .filter(found(fields.keyword))
    .filter(({ record }) => states.includes(world.diamondShops.get(record.userId)?.userAuditStatus ?? ''))
    .map(user => applicationRow(world, user))
  return ok(cutPage(rows, fields), { total: rows.length })
}

const terminalRow = (user: PracticeUser) => ({
  ...shopFields(user),
  // That of the shop itself, which has the same name as that of its application.
  userAuditStatus: user.record.userAuditStatus,
  dealerArea: ['中国', ...namesOf(user.record.userAreaId), user.record.userRecordName].join('-'),
})

/**
 * Offers shops that can start an application: their own record has status '2' and there is no
 * application in any state, not even a returned one.
 */
const terminals: Handler = ({ fields: { userId, keyword } }, world) =>
  ok(
    shopsBelow(world, userId)
      .filter(found(keyword))
      .filter(({ record }) => record.userAuditStatus === '2' && !world.diamondShops.has(record.userId))
      .map(terminalRow),
  )

const detail: Handler = ({ query, fields }, world) => {
  // Hides the imported `no`, so a missing shop or application is answered with null and not with a
  // refusal.
  const no = query.dealerNo ?? fields.dealerNo
  const user = [...world.users.values()].find(({ record }) => record.userRecordNo === no)
  return ok(user && world.diamondShops.has(user.record.userId) ? applicationRow(world, user) : null)
}

const save: Handler = ({ fields }, world) => {
  const { userId, userAddress, userLat, userLng, userAreaId, userDoorImgId, userLicenseImgId, ...entries } = fields
  const known = world.diamondShops.get(userId)
  if (!world.users.has(userId)) return no('终端商不存在')
  if (known && known.userAuditStatus !== '2') return no('该终端已提交申请，请勿重复提交')
  // The negated comparison also refuses a missing or unreadable figure, which becomes NaN. 120
  // passes, 119 does not.
  if (!(Number(entries.signBatteryCount) >= 120)) return no('年销量只数不可小于120只')
  // Door, licence and agreement make four, so `agreementImgId` must give exactly two parts.
  const photos = [userDoorImgId, userLicenseImgId, ...partsOf(entries.agreementImgId)]
  if (photos.length !== 4 || !photos.every(isCount)) return no('照片不完整')
  if (!namesOf(userAreaId)[2]) return no('所在地区不存在')
  // The sent entries come first, so they cannot set id, state or remark. A returned application
  // keeps its id and remark; a new one after six others gets '8807'. Place and photos go to `own`,
  // and the user's record stays as it was.
  world.diamondShops.set(userId, {
    ...(entries as Partial<Application>),
    id: known?.id ?? String(8801 + world.diamondShops.size),
    userAuditStatus: '0',
    checkRemark: known?.checkRemark ?? '',
    own: { userAddress, userLat, userLng, userAreaId, userDoorImgId, userLicenseImgId },
  })
  return ok()
}

const confirm: Handler = ({ fields: { id, userAuditStatus, checkRemark } }, { diamondShops }) => {
  const application = [...diamondShops.values()].find(one => one.id === id)
  // An unknown id fails this test too and gets the same refusal as a settled application.
  if (application?.userAuditStatus !== '0') return no('该申请已处理，请刷新后查看')
  Object.assign(application, { userAuditStatus, checkRemark })
  return ok()
}

/** The department decides on these too. */
const decide =
  (passes: boolean): Extension =>
  (_request, { diamondShops }, next) => {
    // Applications that the shop has not confirmed stay at '0', whichever way the department
    // decides.
    for (const application of diamondShops.values())
      if (application.userAuditStatus === '1')
        Object.assign(application, passes ? { userAuditStatus: '3' } : { userAuditStatus: '2', checkRemark: reason })
    // The extended endpoint still has to run: in `programme.ts` it decides on the shops there and
    // redirects the browser.
    return next()
  }

const pages = '/partner/pages/diamondShop'
const link = (text: string, page: string, as = 'provider'): Link => ({ text, as, page: `${pages}/${page}` })

export default {
  title: '钻石店',
  after: ['youdian/programme'],
  start: addApplications,
  // Any state but '0', or no application, adds nothing to the login.
  login({ record: { userId, userRecordNo } }, { diamondShops }) {
    const userAuditStatus = diamondShops.get(userId)?.userAuditStatus
    return userAuditStatus === '0' ? { baseUserInfoDiamond: { userAuditStatus, userRecordNo } } : undefined
  },
  endpoints: {
    'battery appUserInfoDiamondService/diamondStoreManageList': list,
    'battery appUserInfoDiamondService/findJuniorLevelTerminalInfo': terminals,
    'battery appUserInfoDiamondService/findDiamondDetail': detail,
    'battery appUserInfoDiamondService/saveDiamondDetail': save,
    'battery appUserInfoDiamondService/confirmDiamondInfo': confirm,
  },
  extends: { 'practice youdian-pass': decide(true), 'practice youdian-reject': decide(false) },
  // A function, because number and id are read from the world's `shop` account, which must exist.
  links: world => {
    const shop = userByAccount(world, 'shop')!
    const { userId, userRecordNo } = shop.record
    return [
      link('钻石店管理', 'list'),
      link('选择钻石终端', 'selectZDS'),
      {
        ...link('新申请', `add?userRecordNo=${userRecordNo}&userId=${userId}`),
        handOver: { diamondShopInfo: terminalRow(shop) },
      },
      link('退回后修改', 'add?userRecordNo=V100215&userAuditStatus=2'),
      link('审核通过的申请', 'add?userRecordNo=V100217&userAuditStatus=3'),
      link('终端商确认', 'add?userRecordNo=V100222&userAuditStatus=0', 'remindedShop'),
    ]
  },
} satisfies Area
