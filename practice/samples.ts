import type { BaseUserRecord, UserType } from '@/common/session/records'
import { areaRows } from './areaData'
import { idsOf } from './users'

/** Province, city and district by the district's id, under the names of the master record. */
export function areaFields(districtId: number) {
  const find = (id?: number) => areaRows.find(row => row.id === id)
  const district = find(districtId)
  const city = find(district?.pid)
  const province = find(city?.pid)
  return {
    provinceId: String(province?.id ?? ''),
    provinceName: province?.name ?? '',
    cityId: String(city?.id ?? ''),
    cityName: city?.name ?? '',
    userAreaId: String(districtId),
    districtName: district?.name ?? '',
  }
}

interface Person {
  name: string
  /** The shop or firm. */
  firm: string
  phone: string
  district: number
  address: string
}

/** An approved master record with all its photos. */
export function makeRecord(
  userId: string,
  userType: UserType,
  { name, firm, phone, district, address }: Person,
  more: Partial<BaseUserRecord> = {},
): BaseUserRecord {
  return {
    userId,
    userType,
    userStatus: 1,
    userAuditStatus: '2',
    userAuditType: '',
    userAuditRemark: '',
    isJh: 1,
    addTime: '2025-03-18 10:24:06',
    userRecordName: firm,
    userRecordNo: `V${userId}`,
    userContactName: name,
    userContactPhone: phone,
    ...areaFields(district),
    userAddress: address,
    userLng: '',
    userLat: '',
    userPid: 0,
    userRegid: 0,
    userSaleType: 'LS',
    userClass: '乘用车维修店',
    userBusiness: 'XDXS,JDHS,DSWD,SHYW,PTSH',
    userLabel: '',
    multiAreaBrand: '',
    userDoorImgId: 9001,
    userDoorAuditStatus: '1',
    userLicenseImgId: 9002,
    userLicenseAuditStatus: '1',
    authAuditStatus: -1,
    ldAuthAuditStatus: -1,
    saleDealerId: idsOf(userId).sale,
    ...more,
  }
}
