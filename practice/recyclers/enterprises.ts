/*
 * Keeps the company records behind the recycling accounts and takes them through review. A record
 * is either stored in `world.enterprises` or built from the account that carries its company id,
 * and building one stores nothing. `admit` and `reject` store the record and change the account in
 * place; `admit` also carries the company's data over to `world.recyclingUnits`.
 */
import type { BatteryAccount } from '@/common/session/records'
import { unitOf } from '../oldBatteries/units'
import type { World } from '../practice'
import { areaFields } from '../samples'
import { recyclingAccounts } from './logins'

/** A party's company record under the backend's field names. */
type Enterprise = Record<string, string>

declare module '../practice' {
  interface World {
    /** Those that were saved or reviewed, by company id; the others are made up from their accounts. */
    enterprises: Map<string, Enterprise>
  }
}

/** Whoever holds a request's token, also an employee. */
export const accountOf = ({ users, recyclingUsers }: World, userId = '') =>
  users.get(userId)?.accounts.battery ?? recyclingUsers.get(userId)?.battery

/**
 * A stored record wins over a made-up one. The result is undefined if nothing is stored and the id
 * is empty or belongs to no account.
 */
export function enterpriseOf(world: World, recordId: string): Enterprise | undefined {
  const stored = world.enterprises.get(recordId)
  const account = recordId && recyclingAccounts(world).find(({ userCompanyId }) => userCompanyId === recordId)
  if (stored || !account) return stored
  const unit = unitOf(world, recordId)
  return {
    recordId,
    recordName: unit?.name ?? account.recordName ?? '',
    recordLicenseNo: `91420100MA4K${recordId}`,
    recordLicenseImgId: '9002',
    recordSignType: '无资质',
    recordSignPhoto: '0',
    recordCompanyLegalPerson: unit?.contact ?? account.userTrueName ?? '',
    recordIdentityCard: `420100198001${recordId}`,
    recordAreaId: String(unit?.districtId ?? 420111),
    recordAddress: unit?.street ?? '书城路 18 号',
    recordRemark: String(account.userStatus) === '-2' ? '营业执照照片不清晰，请重新上传' : '',
  }
}

/**
 * The order counts: `gapIn` reports the first empty field, so a record without name and address
 * gets the message about the name.
 */
const required = {
  recordName: '企业名称不能为空',
  recordLicenseNo: '营业执照编码不能为空',
  recordLicenseImgId: '请上传营业执照',
  recordCompanyLegalPerson: '法人姓名不能为空',
  recordIdentityCard: '法人身份证号码不能为空',
  recordAreaId: '请选择所在地区',
  recordAddress: '详细地址不能为空',
}

/** What keeps a record from its review. */
export const gapIn = (record: Enterprise) => Object.entries(required).find(([field]) => !record[field])?.[1]

export const underReview = (world: World) =>
  recyclingAccounts(world).filter(({ userStatus }) => String(userStatus) === '1')

/** From here on the rest of the chain knows the company as its record has it. */
export function admit(world: World, account: BatteryAccount) {
  const id = account.userCompanyId
  // The account must be one that `recyclingAccounts` lists or have a stored record; otherwise this
  // is undefined and the next line throws.
  const record = enterpriseOf(world, id)!
  const districtId = Number(record.recordAreaId)
  const { cityId, cityName } = areaFields(districtId)
  world.enterprises.set(id, { ...record, recordRemark: '' })
  Object.assign(account, { userStatus: '2', recordName: record.recordName, cityId, cityName })
  account.userTrueName ??= record.recordCompanyLegalPerson
  // Accounts that come from `users` end here and get no unit.
  if (!world.recyclingUsers.has(account.userId)) return
  // Later entries win: an existing unit keeps its platform, contact and mobile over the account's,
  // while id, name, district and street come from the record.
  world.recyclingUnits.set(id, {
    platform: account.sysPlatform,
    contact: account.userTrueName,
    mobile: account.userMobile ?? '',
    ...unitOf(world, id),
    id,
    name: record.recordName,
    districtId,
    street: record.recordAddress,
  })
}

/**
 * Stores the record together with the remark, so that later reads show this reason and not the
 * made-up one.
 */
export function reject(world: World, account: BatteryAccount, recordRemark: string) {
  world.enterprises.set(account.userCompanyId, { ...enterpriseOf(world, account.userCompanyId), recordRemark })
  account.userStatus = '-2'
}
