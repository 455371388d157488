import { withQuery } from '@/app/registry'
import { globalData } from '@/app/globalData'
import type { Change } from '@/common/records/action'
import { callSales, requests, type Fields } from '@/common/requests/backend'
import { sameCode } from '@/common/values/codes'
import { briefly } from '@/common/navigation/pause'
import { addedRow } from '@/common/records/addedRow'
import type { ListPage } from '@/common/records/pagedList'
import { removedRow } from '@/common/records/removedRow'
import { wholeList } from '@/common/records/wholeList'
import { readMaster } from '@/common/trade/masterRecord'
import { quietly } from '@/common/requests/quietly'
import { dataOf, listIn, payloadOf, rowsOf, type Maybe } from '@/common/requests/reply'
import { neededUserId, sessionUser } from '@/common/session/current'
import { isOilRole, isProviderRole, visitorOf, type CustomerOrigin, type VisitCustomer } from '../visits/records'
import type { OutsiderForm } from './outsider'
import { periodBounds, type Period, type VisitListRow } from './visits'

/** An employee searches the customers of its employer. */
const ownId = () => sessionUser()?.userId
/** The user's cities, joined by ",". */
const cityIds = () => globalData.loginReply?.customerCityIds

interface PageBody<Row> {
  list?: Maybe<Row[]>
  total?: Maybe<number | string>
}

/** Rows count under any code; without any, -1 may say just that. */
export async function askPage<Row>(path: string, fields: Fields, verb?: 'GET'): Promise<ListPage<Row>> {
  const reply = await callSales<PageBody<Row>>(path, fields, verb)
  const body = payloadOf(reply) ?? dataOf(reply, -1)
  return { rows: listIn(body?.list), total: body?.total }
}

// Visits

/** Whose visits a role may see: its own, or those in its cities. */
const visitsOf: Record<string, { queryType: string; own?: true; cities?: true } | undefined> = {
  FWS: { queryType: '1', own: true },
  YG: { queryType: '1', own: true },
  'BFYWY-JY': { queryType: '3', cities: true },
  'BFYWY-DQJL': { queryType: '4', cities: true },
  BFYWY: { queryType: '5', cities: true },
  YWJL: { queryType: '5', own: true, cities: true },
}

interface VisitQuestion {
  keyName: string
  /** Empty for all kinds. */
  visitType: string
  period: Period
}

export async function readVisits(
  role: string | undefined,
  question: VisitQuestion,
  page: number,
  limit: number,
  today: string,
) {
  const { queryType, own, cities } = visitsOf[role ?? ''] ?? {}
  if (!queryType) return []
  const { keyName, visitType, period } = question
  return askPage<VisitListRow>('/vlmVisit/queryVisitList', {
    queryType,
    ...(own && { userId: visitorOf(1).visitorId }),
    ...(cities && { managerAreaId: cityIds() }),
    keyName,
    page,
    limit,
    visitType,
    ...periodBounds(period, today),
  })
}

// Customers

/** A provider's search gives the first page and no more. */
async function searchOwnShops(searchKey: string, page: number, limit: number): Promise<ListPage<VisitCustomer>> {
  const reply = await requests.recycling<VisitCustomer[]>('appUserService/queryZdsListByApp', {
    operationUserId: ownId(),
    userType: 'ZDS',
    searchKey,
    auditStatusList: '2,3',
    saleTyleList: 'LS,PF',
    startAddTime: '',
    endAddTime: '',
    orderBy: '',
    page,
    limit,
    userClass: '',
    userStatus: 1,
    userBusiness: 'XDXS',
  })
  return { rows: rowsOf(reply), hasMore: false }
}

/** Providers and shops in the cities of a manager or rep. */
export function askNetwork<Row>(role: string | undefined, question: Fields) {
  const fields = { managerAreaId: cityIds(), ...question }
  return isOilRole(role)
    ? askPage<Row>('/vlmVisit/queryJYFWSAndZDSList', fields)
    : askPage<Row>('/vlmVisit/queryFWSAndZDSList', { ...fields, userId: ownId() })
}

/** Customers of the network whom this role may visit. */
export const searchNetwork = (role: string | undefined, keyName: string, page: number, limit: number) =>
  isProviderRole(role)
    ? searchOwnShops(keyName, page, limit)
    : askNetwork<VisitCustomer>(role, { keyName, page, limit, userStatus: 1, userAuditStatus: 2 })

/** The providers in the user's cities, one of whom is the superior dealer of a visited customer. */
export const searchDealers = (keyName: string, page: number, limit: number) =>
  askPage<VisitCustomer>('/vlmVisit/queryJYFWSAndZDSList', {
    keyName,
    managerAreaId: cityIds(),
    page,
    limit,
    userType: 'FWS',
  })

export interface NearbyQuestion {
  type?: string
  latitude?: string
  longitude?: string
  province?: string
}

/** Everybody within 5 km of a GCJ-02 point. */
export async function readNearby({ type, latitude, longitude, province }: NearbyQuestion) {
  // A provider has one city, which its log-in does not name. The customers come without it, too.
  const master = sessionUser()?.userType === 'FWS' ? await briefly(quietly(readMaster(ownId())), 3000) : undefined
  return askPage<VisitCustomer>('/vlmVisit/queryVisitCustomer5km', {
    userType: type,
    userLng: longitude,
    userLat: latitude,
    userManageCityIds: sessionUser()?.userType === 'FWS' ? master?.userCustomerCity : cityIds(),
    page: 1,
    limit: 9999,
    userId: ownId(),
    provinceName: province,
  })
}

// Customers outside the network, entered by the user

const searchOutsiders = (keyName: string, page: number, limit: number) =>
  askPage<VisitCustomer>('/vlmVisit/queryVisitZDSList', { userId: ownId(), keyName, page, limit })

const readOutsiders = () => wholeList((page, limit) => searchOutsiders('', page, limit))

export const searchCustomers = (
  role: string | undefined,
  origin: CustomerOrigin,
  ...search: [keyName: string, page: number, limit: number]
) => (origin === 1 ? searchNetwork(role, ...search) : searchOutsiders(...search))

export const deleteOutsider = ({ user_id }: VisitCustomer): Change => ({
  record: removedRow(`outside customer ${user_id}`, readOutsiders, row => sameCode(row.user_id, user_id)),
  send: () => callSales('/vlmVisit/deleteVisitZdInfo', { visitZdId: user_id }),
})

/** @param role whose picker shows the customer */
export const addOutsider = (form: OutsiderForm, role?: string): Change => ({
  record: addedRow({
    name: 'new outside customer',
    listedOn: withQuery('/customerVisit/pages/select/index', { type: role }),
    readRows: readOutsiders,
    idOf: row => row.user_id,
    isThisOne: row =>
      row.user_record_name === form.visitZdName &&
      row.user_contact_name === form.visitZdContactName &&
      row.user_contact_phone === form.visitZdContactPhone &&
      row.user_address === form.visitZdAddress,
  }),
  send: async () =>
    callSales('/vlmVisit/addVisitZdInfo', {
      ...form,
      fwsName: sessionUser()?.recordName,
      fwsId: neededUserId(),
      visitZdCreateUserType: sessionUser()?.userType,
    }),
})

export interface City {
  id: string | number
  name: string
}

export const searchCities = (keyName: string, page: number, limit: number) =>
  askPage<City>('/vlmVisit/queryVisitYwyManageCity', { userId: ownId(), keyName, page, limit })
