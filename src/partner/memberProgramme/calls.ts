import { globalData } from '@/app/globalData'
import type { Change } from '@/common/records/action'
import { changedRecord, unreadRecord, type ChangedRecord } from '@/common/records/recordChange'
import { callOrderServer, type Fields } from '@/common/requests/backend'
import { Missing } from '@/common/requests/failure'
import { quietly } from '@/common/requests/quietly'
import { accepted, dataOf, listIn, payloadOf, Refusal, type Maybe } from '@/common/requests/reply'
import { ownMobile } from '@/common/session/current'
import { sameCode } from '@/common/values/codes'
import { getLoginCode } from '@/platform/chatLogin'
import { getOpenId } from '@/common/session/calls'
import { applicationState, nextStep, type MemberAccount, type MemberKind } from './accounts'

export const callMembers = <Data = unknown>(optCode: string, fields?: Fields) =>
  callOrderServer<Data>('dealer.frame.dealer', optCode, fields)

/**
 * Asks who the user is in WeChat. Repair shops are found by their number and paid in points, so they go on without it.
 * Captains are found and paid through it: without it their way ends here.
 */
export async function askOpenId(kind: MemberKind) {
  const code = await getLoginCode()
  const read = async () => (code ? dataOf(await getOpenId(code))?.openid : undefined)
  const openId = await (kind === 'JS' ? quietly(read()) : read())
  if (openId) globalData.openId = openId
  else if (kind !== 'JS')
    throw new Missing(code ? '未获取到微信账号，请重试' : '当前无法获取微信授权，请在微信中打开后重试')
}

/** The same for a form whose user may have come without the join step. */
export async function needOpenId(kind: MemberKind) {
  if (!globalData.openId) await askOpenId(kind)
}

function lookUp(kind: MemberKind) {
  const { openId = '' } = globalData
  const whose = {
    JS: { dealerType: 'JS', mobile: ownMobile(), code: 'openId' },
    EP: { openId, dealerType: 'ER' },
    JXS: { openId, dealerType: 'JXS' },
  }
  return callMembers<MemberAccount>('queryDealerWholesaleByOpenId', whose[kind])
}

/** The user's account of that kind; nothing when there is none. */
export const findMember = async (kind: MemberKind) => dataOf(await lookUp(kind))

/** The same where there must be one. */
export async function readMember(kind: MemberKind) {
  const reply = await lookUp(kind)
  const account = accepted(reply) && payloadOf(reply)
  if (!account) throw new Refusal(reply)
  return account
}

/** A store that employs members. */
export interface MemberStore {
  store_id?: string | number
  store_name?: string
  province?: string
  city?: string
  area?: string
  detail_address?: string
  longitude?: string | number
  latitude?: string | number
}

/** Empty where the phone's position is not known. */
export interface Coordinates {
  longitude: string | number
  latitude: string | number
}

export async function readStores(near: Coordinates, storeName: string, pageNo: number, limit: number) {
  const { longitude, latitude } = near
  const fields = { pageNo, pageSize: String(limit), longitude, latitude, distance: '10000', storeName }
  const rows = listIn(dataOf(await callMembers<{ dataKey?: Maybe<MemberStore[]> }>('dealerStoreList', fields))?.dataKey)
  // Pages can be short: only an empty one is the last.
  return { rows, hasMore: rows.length > 0 }
}

export interface CreatedStore {
  storeId?: string | number
  storeName?: string
  detailAddress?: string
  longitude?: string | number
  latitude?: string | number
}

export const createStore = (fields: Fields): Change<CreatedStore> => ({
  record: unreadRecord('new member store'),
  send: () => callMembers<CreatedStore>('addDealerStore', fields),
  maybeDone: '网络异常，门店可能已创建，请先搜索该门店',
})

const ownMembership: ChangedRecord<{ isMember: boolean }> = changedRecord({
  name: 'own membership',
  entered: 'forms',
  async read() {
    const account = await findMember('JS')
    return { isMember: account !== undefined && nextStep('JS', account, false) === 'home' }
  },
  isDone: ({ isMember }) => isMember,
})

/** Signs a repair shop's worker up. */
export const signUpWorker = (fields: Fields): Change => ({
  record: ownMembership,
  before: () => needOpenId('JS'),
  send: () => callMembers('addDealerWorker', { ...fields, openid: globalData.openId ?? '' }),
})

export const readBrands = async () =>
  listIn(dataOf(await callMembers<{ DName: string }[]>('queryBaseDictByDicTypeCode'))).map(({ DName }) => DName)

export async function readRegion(areaId: string | number) {
  const sid = 'auto.frame.base'
  type Names = Partial<Record<'provinceName' | 'cityName' | 'areaName', string>>
  const area = dataOf(await callOrderServer<Names>(sid, 'queryAreaParentByAreaId', { areaId }))
  return area && [area.provinceName, area.cityName, area.areaName].join('')
}

interface Application extends Fields {
  companyName: string
  contactName: string
  contactMobile: string
  imgId: string | number
  areaId: string | number
  address: string
  lon: string | number
  lat: string | number
  brand: string
}

/** A wholesaler applies to become a captain, or corrects a rejected application. */
export function applyAsCaptain(application: Application, isRejected: boolean): Change {
  const record: ChangedRecord<{ state: string }> = changedRecord({
    name: 'own application as captain',
    entered: 'forms',
    async read() {
      // A reload has forgotten the open id, without which nobody is found.
      await needOpenId('EP')
      return { state: applicationState(await findMember('EP')) }
    },
    shown: { state: isRejected ? '2' : '' },
    isDone: ({ state }) => sameCode(state, 3),
  })
  return {
    record,
    before: () => needOpenId('EP'),
    send: () =>
      callOrderServer('red.pack.service', 'addDealerWholesale', {
        ...application,
        level: 'EP',
        openid: globalData.openId,
      }),
  }
}
