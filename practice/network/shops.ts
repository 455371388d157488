/*
 * Lists the shops and distributors below a user. listBelow filters all users of the world by
 * superior, type and the sent fields, sorts them, cuts out the page and only then shapes the rows
 * with networkRow. A filter that is empty or missing lets everyone through, so each one narrows
 * the list on its own.
 */
import { type PracticeRequest, type World, cutPage } from '../practice'
import { idsOf, type PracticeUser } from '../users'

type Fields = PracticeRequest['fields']

/** A shop or provider as every list of the dealer network shows it. */
export function networkRow({ record }: PracticeUser) {
  // The sales id goes out under two names, sfa_user_id and dealerId.
  const { sales } = idsOf(record.userId)
  return {
    user_id: record.userId,
    sfa_user_id: sales,
    dealerId: sales,
    user_record_name: record.userRecordName,
    user_record_no: record.userRecordNo,
    user_address: record.userAddress,
    user_contact_name: record.userContactName,
    user_contact_phone: record.userContactPhone,
    user_type: record.userType,
    user_class: record.userClass,
    user_label: record.userLabel,
    user_dealer_nc_no: record.userDealerNcNo,
    provinceName: record.provinceName,
    cityName: record.cityName,
    districtName: record.districtName,
    user_lat: String(record.userLat ?? ''),
    user_lng: String(record.userLng ?? ''),
    user_audit_status: record.userAuditStatus,
    user_status: record.userStatus,
    authAuditStatus: record.authAuditStatus,
    rz_auth_audit_status: record.authAuditStatus,
    shpx: record.shpx ?? 0,
    qylb: record.qylb ?? 0,
    isYdSec: record.isYdSec,
  }
}

/**
 * One hit in any of these fields is enough. Blank words match everyone, as every text includes the
 * empty one.
 */
const searched = ['userRecordName', 'userContactName', 'userContactPhone', 'userAddress', 'userRecordNo']

export const found =
  (words = '') =>
  ({ record }: PracticeUser) =>
    searched.some(field => String(record[field] ?? '').includes(words.trim()))

/** What the filter's codes stand for in a record's labels; the first is a state of its own. */
const labels: Record<string, string> = { 2: 'ZV旗舰店', 3: '活动开发终端', A: '连锁终端' }

function hasLabel({ record }: PracticeUser, code: string): boolean {
  // Looks at the authentication, not at the labels, so a shop without any label can match.
  if (code === '1') return Number(record.authAuditStatus) === 1
  // Compares whole labels between the commas. Shop 100220 with 连锁终端 passes A and fails B; a shop
  // without labels passes B. An unknown code finds nobody.
  const has = (label: string) => Boolean(record.userLabel?.split(',').includes(label))
  // "B" finds the terminals that can still become chain stores.
  return code === 'B' ? !has(labels.A) : has(labels[code])
}

/** An empty filter lets everything through. */
const isAmong = (wanted: string | undefined, value: unknown) => !wanted || wanted.split(',').includes(String(value))

const byName = new Intl.Collator('zh-CN')

function order(orderBy: string, from?: PracticeUser): (one: PracticeUser, other: PracticeUser) => number {
  const time = ({ record }: PracticeUser) => String(record.addTime)
  // Measured in plain degrees, which is good for sorting but is no length in kilometres. Whoever
  // has no position goes to the end.
  const distance = ({ record: { userLng, userLat } }: PracticeUser) =>
    userLng && from
      ? Math.hypot(Number(userLng) - Number(from.record.userLng), Number(userLat) - Number(from.record.userLat))
      : Infinity
  // Two without a position give Infinity - Infinity, which is NaN; the 0 makes them equal, so they
  // keep their order.
  if (orderBy === 'distance') return (one, other) => distance(one) - distance(other) || 0
  if (orderBy === 'name')
    return (one, other) => byName.compare(one.record.userRecordName ?? '', other.record.userRecordName ?? '')
  if (orderBy === 'timeAsc') return (one, other) => time(one).localeCompare(time(other))
  // Also the fallback for an unknown or missing orderBy. The times are compared as text.
  return (one, other) => time(other).localeCompare(time(one))
}

/** The shops or distributors below whoever asks; the newest come first unless another order is wanted. */
export function listBelow({ users }: World, userType: 'ZDS' | 'FWS', fields: Fields) {
  const { operationUserId, startAddTime, endAddTime, userLabel, userStatus, userBusiness } = fields
  // Labels match if one of the sent codes fits, while userBusiness is a single code looked for in
  // the record's own list. The time limits are inclusive.
  const rows = [...users.values()]
    .filter(user => {
      const { record } = user
      return (
        String(record.userPid) === operationUserId &&
        record.userType === userType &&
        found(fields.searchKey)(user) &&
        isAmong(fields.auditStatusList, record.userAuditStatus) &&
        isAmong(fields.saleTyleList, record.userSaleType) &&
        isAmong(fields.userClass, record.userClass) &&
        isAmong(fields.isJH, record.isJh) &&
        isAmong(userStatus, record.userStatus) &&
        (!userLabel || userLabel.split(',').some(code => hasLabel(user, code))) &&
        (!userBusiness || String(record.userBusiness).split(',').includes(userBusiness)) &&
        (!startAddTime || String(record.addTime) >= startAddTime) &&
        (!endAddTime || String(record.addTime) <= endAddTime)
      )
    })
    .sort(order(fields.orderBy, users.get(operationUserId)))
  // Sorting has to come before the cut, or each page would be sorted only within itself.
  return cutPage(rows, fields).map(networkRow)
}

/** Shops that have lost their superior. */
export const lostShops = ({ users }: World) =>
  [...users.values()].filter(({ record }) => record.userType === 'ZDS' && Number(record.isJh) === 3).map(networkRow)
