import { no, type Handler, type PracticeRequest, type World } from '../practice'
import { areaFields } from '../samples'
import { idsOf, tokenOf, type PracticeUser, type RecyclingUser } from '../users'

/** A company of the recycling chain. */
export interface Unit {
  id: string
  /** "HSWD", "SCZX", "JZZYD" or "HSGC"; a car owner in an order is "CZ". */
  platform: string
  name: string
  contact: string
  mobile: string
  districtId: number
  /** Behind the district. */
  street: string
  lat?: number
  lng?: number
  sfaUserId?: string
}

declare module '../practice' {
  interface World {
    /** The companies without a master record; all others are read from theirs. */
    recyclingUnits: Map<string, Unit>
    /** Which outlets deliver to which centre. */
    centreLinks: { sczxId: string; hswdId: string }[]
  }
}

/** Company ids. The account `centre` works for the provider's. */
export const companies = {
  provider: '200101',
  transferPoint: '200103',
  shop: '200201',
  plant: '200600',
  otherPlant: '200601',
  outlet: '200802',
  otherCentre: '200803',
  farCentre: '200804',
}

type Place = [districtId: number, street: string, lat: number, lng: number]

const unit = (id: string, platform: string, name: string, contact: string, mobile: string, place: Place): Unit => {
  const [districtId, street, lat, lng] = place
  return { id, platform, name, contact, mobile, districtId, street, lat, lng }
}

export const sampleUnits = () => [
  unit(companies.plant, 'HSGC', '湖北绿循再生铅业有限公司', '马国栋', '13800000073', [
    420625,
    '再生资源产业园 1 号',
    32.2637,
    111.6528,
  ]),
  unit(companies.otherPlant, 'HSGC', '河南豫北有色金属循环利用股份有限公司', '杜文军', '13800000076', [
    130404,
    '建设大街 36 号',
    36.6393,
    114.4622,
  ]),
  unit(companies.outlet, 'HSWD', '硚口区利民废旧电池回收网点', '彭利民', '13800000072', [
    420104,
    '古田四路 17 号',
    30.6012,
    114.2146,
  ]),
  unit(companies.otherCentre, 'SCZX', '青山区绿源旧电池收储中心', '高绿源', '13800000074', [
    420107,
    '工人村路 58 号',
    30.6402,
    114.4331,
  ]),
  unit(
    companies.farCentre,
    'SCZX',
    '武汉临空港经济技术开发区长江再生资源废旧铅蓄电池收储服务有限公司',
    '上官建华',
    '13800000075',
    [420112, '走马岭街道革新大道 1188 号再生资源循环经济产业园 C 区 6 号仓库', 30.6551, 114.0218],
  ),
]

function unitOfUser({ record, accounts }: PracticeUser): Unit {
  const address = record.userAddress ?? ''
  return {
    id: accounts.battery!.userCompanyId,
    platform: accounts.battery!.sysPlatform,
    name: record.userRecordName ?? '',
    contact: record.userContactName ?? '',
    mobile: record.userContactPhone ?? '',
    districtId: Number(record.userAreaId),
    street: address.replace(record.districtName ?? '', ''),
    lat: Number(record.userLat) || undefined,
    lng: Number(record.userLng) || undefined,
    sfaUserId: accounts.sfa?.userId,
  }
}

export function unitOf(world: World, id: string | undefined) {
  const owner = [...world.users.values()].find(
    ({ record, accounts }) =>
      idsOf(record.userId).company === id && accounts.battery && !['YG', 'BFYWY'].includes(record.userType),
  )
  return owner ? unitOfUser(owner) : world.recyclingUnits.get(id ?? '')
}

export function addressOf({ districtId, street }: Unit) {
  const { provinceName, cityName, districtName } = areaFields(districtId)
  return provinceName + cityName + districtName + street
}

/** Somebody who logs in to the recycling backend alone. */
export function makeRecyclingUser(
  userId: string,
  { id, platform, name, contact, mobile, districtId }: Unit,
): RecyclingUser {
  const { cityId, cityName } = areaFields(districtId)
  return {
    battery: {
      token: tokenOf(userId),
      userId,
      userCompanyId: id,
      userRecordId: id,
      userStatus: '2',
      sysPlatform: platform,
      recordName: name,
      userTrueName: contact,
      userMobile: mobile,
      cityId,
      cityName,
    },
  }
}

/** Whom a request's token belongs to. A manager has no unit. */
export interface Caller {
  userId: string
  /** Unset for a recycling account alone. */
  userType?: string
  unit?: Unit
}

export function callerOf({ userId }: PracticeRequest, world: World): Caller | undefined {
  if (!userId) return undefined
  const user = world.users.get(userId)
  const account = user?.accounts.battery ?? world.recyclingUsers.get(userId)?.battery
  return { userId, userType: user?.record.userType, unit: account && unitOf(world, account.userCompanyId) }
}

/** An endpoint that answers for whoever asks. */
export const signedIn =
  (answer: (fields: Record<string, string>, world: World, caller: Caller) => unknown): Handler =>
  (request, world) => {
    const caller = callerOf(request, world)
    return caller ? answer(request.fields, world, caller) : no('登录已过期，请重新登录')
  }

/** As the crow flies. A unit without a position stands in its city's middle, as far as the samples know one. */
export function kilometres(one: Unit, other: Unit) {
  const middleOf = ({ districtId }: Unit) =>
    String(districtId).startsWith('13') ? [38.0428, 114.5149] : [30.5928, 114.3052]
  const [[lat, lng], [toLat, toLng]] = [one, other].map(unit =>
    unit.lat && unit.lng ? [unit.lat, unit.lng] : middleOf(unit),
  )
  return Number((Math.hypot(lat - toLat, (lng - toLng) * Math.cos((lat * Math.PI) / 180)) * 111.32).toFixed(2))
}

/** A unit as the choosers list it, under both sets of names. */
export function unitRow(unit: Unit) {
  const { provinceName, cityName, districtName } = areaFields(unit.districtId)
  return {
    record_id: unit.id,
    record_name: unit.name,
    record_contact_name: unit.contact,
    record_contact_mobile: unit.mobile,
    record_address: unit.street,
    provinceName,
    cityName,
    districtName,
    sys_platform: unit.platform,
    dgId: unit.id,
    dgName: unit.name,
    dgContactName: unit.contact,
    dgMobile: unit.mobile,
    dgAddress: unit.street,
  }
}
