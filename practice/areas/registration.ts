/*
 * Registers users, saves changes to their records and answers the questions a registration form
 * asks on the way. `save` is the centre: it finds or builds a user, writes the sent fields into
 * the base record, carries them on to the accounts of the other systems and hands the user to
 * `addUser`. `records` reads the same record and accounts back as one reply. The other handlers
 * look users up by phone, id or dealer number without changing anything.
 */
import type { BaseUserRecord, CloudAccount } from '@/common/session/records'
import { timeText, no, ok, type Area, type Handler, type World } from '../practice'
import { makeRecord } from '../samples'
import {
  addUser,
  cloudRecordOf,
  codeFits,
  copyRecord,
  makeAccounts,
  makeCloudAccount,
  nextUserId,
  usersByPhone,
  type PracticeUser,
} from '../users'

type Fields = Record<string, string>

/** The fields of a form that belong to each of the records behind it. */
const masterFields =
  'userRecordName userRecordSimpleName userContactName userContactPhone provinceId provinceName cityId cityName ' +
  'userAreaId districtName userGrid userGridId userAddress userLng userLat userSaleType userClass userBusiness ' +
  'userCompanyLegalPerson userIdentityCard userLicenseNo userPid userRegid userChannel userLabel userDealerNcNo ' +
  'userCustomerCity fwsSpecializeBrand multiAreaBrand navigationTab userAuditStatus'
/**
 * `take` splits these lists at single spaces. In a list broken over several literals, each piece
 * but the last must end in a space, or two names run together and neither is found.
 */
const recycleFields = 'recordSignType recordSignPhoto recordSaleChannel recordEnterpriseProperties sysPlatform'
const salesFields = 'shopSales companySales dealerFields dealerMainField dealerBrand'

/**
 * Keeps the listed names that were really sent. An empty text counts as sent and clears the stored
 * value; an absent field leaves it alone.
 */
const take = (fields: Fields, names: string): Fields =>
  Object.fromEntries(names.split(' ').flatMap(name => (fields[name] === undefined ? [] : [[name, fields[name]]])))

/** A new photo waits for its review; one that came back unchanged keeps its state. */
function takePhoto(record: BaseUserRecord, photo: 'userDoor' | 'userLicense', id: string) {
  // An empty or absent id changes nothing, so a stored photo cannot be removed this way. Ids are
  // compared as text.
  if (!id || id === String(record[`${photo}ImgId`])) return
  record[`${photo}ImgId`] = id
  record[`${photo}AuditStatus`] = '0'
}

function takeCloudShop(user: PracticeUser, fields: Fields) {
  // The mark must be a whole item of the comma-separated list. Without it an existing cloud
  // account stays as it is.
  if (!fields.userBusiness?.split(',').includes('DSWD')) return
  const changes: Partial<CloudAccount> = {
    d_company_name: fields.wdCompanyName,
    d_level: fields.wdLevel,
    d_pid: fields.wdPid || '0',
    d_ext3: fields.wdExt3,
  }
  // Decides between two paths. Without an account one is made with audit status '2'. An existing
  // one is written, and marked as modified, only if one of the four values differs, so saving an
  // unchanged form sets no mark.
  const known = user.accounts.qorda
  // The after-sales department reviews these by itself.
  if (!known)
    user.accounts.qorda = makeCloudAccount(user.record, { ...changes, d_audit_status: '2', d_qz_img: '', d_hh_img: '' })
  else if (Object.entries(changes).some(([name, value]) => known[name] !== value))
    Object.assign(known, changes, { d_modify_audit_status: 1 })
}

/** Somebody else has the number; whoever has it already may keep it. */
const isTaken = (world: World, phone: string, userId: string) =>
  world.users.get(userId)?.record.userContactPhone !== phone && usersByPhone(world, phone).length > 0

/**
 * Any type other than 'FWS' becomes 'ZDS', and the menu follows from that. The user is only built
 * here; `save` stores it.
 */
function newUser(world: World, fields: Fields): PracticeUser {
  const userType = fields.userType === 'FWS' ? 'FWS' : 'ZDS'
  const person = { name: fields.userContactName, firm: fields.userRecordName, phone: fields.userContactPhone }
  const record = makeRecord(
    nextUserId(world),
    userType,
    { ...person, district: Number(fields.userAreaId), address: fields.userAddress },
    { addTime: timeText(), isJh: 2, userDoorImgId: '', userLicenseImgId: '' },
  )
  return { record, accounts: makeAccounts(record, 'HSWD'), menu: userType === 'FWS' ? 'provider' : 'shop' }
}

const save: Handler = ({ fields }, world) => {
  const { userId, userPid, userContactPhone: phone, mobileVerifyCode } = fields
  const known = world.users.get(userId)
  // '', '0' or an absent id stands for a new registration. Any other number claims an existing
  // user and must be found.
  if (!known && Number(userId)) return no('用户不存在')
  if (!phone) return no('手机号码不能为空')
  if (isTaken(world, phone, userId)) return no('手机号已存在')
  // The code is asked only of new users, and only if the superior named by `userPid` has
  // `asksCode` set. Changes to a known user pass without one.
  if (!known && world.users.get(userPid)?.asksCode && !codeFits(world, phone, mobileVerifyCode)) return no('验证码错误')

  // The refusals all lie above this line, so a refused form leaves the user's data untouched.
  const user = known ?? newUser(world, fields)
  const { record, accounts } = user
  Object.assign(record, take(fields, masterFields))
  takePhoto(record, 'userDoor', fields.userDoorImgId)
  takePhoto(record, 'userLicense', fields.userLicenseImgId)
  // Comes after the fields and photos are written, since the accounts are to get the finished
  // record. The fields that belong to a single account follow.
  copyRecord(accounts, record)
  // A user without this account gets none here: the values land in a throwaway object.
  Object.assign(accounts.battery ?? {}, take(fields, recycleFields))
  Object.assign(accounts.sfa ?? {}, take(fields, salesFields))
  takeCloudShop(user, fields)
  addUser(world, user)
  return ok({ userId: record.userId })
}

const records: Handler = ({ fields }, world) => {
  const user = world.users.get(fields.userId)
  if (!user) return no('用户不存在')
  // An account the user lacks is left out of the reply altogether, because spreading `undefined`
  // adds no key. `battery` is copied before its token is blanked, so the stored token stays.
  const { battery, sfa, partner } = user.accounts
  // The token is nobody else's business.
  return ok({
    baseUserInfo: user.record,
    ...(battery && { battery: { ...battery, token: undefined } }),
    ...(sfa && { sfa }),
    ...(partner && { partner }),
    ...(user.accounts.qorda && { qorda: cloudRecordOf(world, user) }),
  })
}

const provider: Handler = ({ fields }, world) => {
  // One number may lead to several users; the first of type 'FWS' is taken. Without one the reply
  // is still a success, with no data.
  const found = usersByPhone(world, fields.phone).find(({ record }) => record.userType === 'FWS')?.record
  return ok(
    found && {
      user_id: found.userId,
      user_record_name: found.userRecordName,
      proName: found.provinceName,
      cityName: found.cityName,
    },
  )
}

/**
 * Users without a cloud record drop out, so the first entry is the first user who has one.
 */
const cloudDealers = (world: World, phone: string) =>
  usersByPhone(world, phone).flatMap(user => cloudRecordOf(world, user) ?? [])

/** Dealers of the maker's order system: the providers that carry its number, and one that is no user yet. */
const dealers: Handler = ({ fields }, world) => {
  // The users' numbers are added after this entry, so a user carrying the same number replaces its
  // name.
  const names = new Map([['NC420500', '宜昌顺能电源有限公司']])
  for (const { record } of world.users.values())
    if (record.userDealerNcNo)
      names.set(record.userDealerNcNo, String(record.userDealerNcName || record.userRecordName || ''))
  // Only a complete number matches; an unknown one gives an empty list, not a refusal.
  const name = names.get(fields.dealerNcNo)
  return ok(name ? [{ dealer_nc_no: fields.dealerNcNo, dealer_name: name }] : [])
}

export default {
  title: '登录与注册',
  dictionaries: {
    'order BUSINESS_RANGE': ['汽车维修', '轮胎服务', '汽车美容', '汽车配件', '道路救援', '电动车维修'],
  },
  open: [
    'battery appUserService/queryUserInfoById',
    'battery appUserService/queryIsNeedVerifyCode',
    'battery appUserService/checkUserPhone',
    'battery appUserService/save',
  ],
  endpoints: {
    'battery appUserService/queryUserInfoById': records,
    'battery appUserService/queryIsNeedVerifyCode': ({ fields }, world) =>
      ok(Boolean(world.users.get(fields.userId)?.asksCode)),
    'battery appUserService/queryPFWS': provider,
    'battery appUserService/queryWDdealer': ({ fields }, world) => ok(cloudDealers(world, fields.phone)[0]),
    'battery appUserService/querySupDealerList': ({ fields }, world) =>
      ok(
        cloudDealers(world, fields.supDealerInfo)
          .filter(dealer => dealer.d_level === '15' && dealer.d_audit_status === '3')
          .map(({ d_id, d_company_name }) => ({ dId: d_id, dCompanyName: d_company_name })),
      ),
    'battery baseRecordWebController/queryDealerListByYwjl': dealers,
    'battery appUserService/checkUserPhone': ({ fields }, world) =>
      isTaken(world, fields.userPhone, fields.userId) ? no('手机号已存在') : ok(),
    'battery appUserService/save': save,
  },
  // A function, because the invitations depend on the users present: one for each 'FWS' user that
  // has an `account`.
  links: ({ users }) =>
    [...users.values()]
      .filter(({ account, record }) => account && record.userType === 'FWS')
      .map(({ record }) => ({
        text: `注册邀请：${record.userRecordName}`,
        href: `/order/vlm?toreg=true&pId=${record.userId}`,
      })),
} satisfies Area
