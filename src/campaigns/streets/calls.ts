import type { Change } from '@/common/records/action'
import { changedRecord, type ChangedRecord, type Some } from '@/common/records/recordChange'
import { requests, type Fields } from '@/common/requests/backend'
import { sameCode } from '@/common/values/codes'
import { dateText } from '@/common/values/dates'
import { readMaster } from '@/common/trade/masterRecord'
import { dataOf, pageOf, Refusal, rowsOf } from '@/common/requests/reply'
import { sessionUser } from '@/common/session/current'
import {
  signingStates,
  streetStates,
  type BrandStreet,
  type CandidateShop,
  type ProviderAgreementData,
  type StreetCounts,
  type StreetShopFigures,
  type StreetStatistics,
  type TargetShop,
  type ShopAgreementData,
} from './records'

type Id = string | number

const call = <Data>(name: string, fields: Fields) => requests.recycling<Data>(`streetDataService/${name}`, fields)

// Streets

export const readStreets = async (page: number, limit: number) =>
  pageOf(await call<BrandStreet[]>('queryStreetData', { userId: sessionUser()?.userId, page, limit }))

interface StreetQuestion {
  street_km: Id
  status: Id
  recordInfo: string
}

/** The streets of a manager's providers. */
export const readManagedStreets = async (question: StreetQuestion, page: number, limit: number) =>
  pageOf(await call<BrandStreet[]>('queryStreetDataYwjl', { ywjlId: sessionUser()?.userId, ...question, page, limit }))

/** Throws when the backend has none, or several of that id. */
export async function readStreet(id: Id) {
  const reply = await call<BrandStreet[]>('queryStreetData', { id })
  const rows = rowsOf(reply)
  if (rows.length !== 1) throw new Refusal(reply)
  return rows[0]
}

export const readCounts = async (id: Id) => dataOf(await call<StreetCounts>('zkslData', { id }))

type StreetState = Pick<BrandStreet, 'status' | 'street_km' | 'brand' | 'sq_time' | 'sq_adder' | 'sp_id'>

/** The record of a step that moves a street on from the state in which it is offered. */
const streetRecord = (
  id: Id,
  shown: Partial<StreetState> & Pick<StreetState, 'status'>,
  isThisOne: (now: StreetState) => boolean = () => true,
): ChangedRecord =>
  changedRecord({
    name: `street ${id}`,
    entered: 'nothing',
    async read() {
      const { status, street_km, brand, sq_time, sq_adder, sp_id } = await readStreet(id)
      return { status, street_km, brand, sq_time, sq_adder, sp_id }
    },
    shown,
    isDone: now => Number(now.status) > Number(shown.status) && isThisOne(now),
  })

// The provider's agreement

export const readProviderAgreement = async (id: Id) => dataOf(await call<ProviderAgreementData>('myXY', { id }))

/** @param street what is signed for */
export const signStreet = ({ id, street_km, brand }: BrandStreet): Change => ({
  record: streetRecord(id, { status: streetStates.toSign, street_km, brand }),
  send: () => call('myQY', { id }),
})

// Target shops

export const readCandidates = async (id: Id, recordInfo: string, page: number, limit: number) =>
  pageOf(await call<CandidateShop[]>('queryCheckMBZD', { id, recordInfo, page, limit }))

interface TargetQuestion {
  zds_type: Id
  qy_status: Id
  recordInfo: string
}

export const readTargets = async (id: Id, question: TargetQuestion, page: number, limit: number) =>
  pageOf(await call<TargetShop[]>('queryMBZD', { id, ...question, page, limit }))

/** Looks through all targets of a street; nothing when none of them is meant. */
async function findTarget(streetId: Id, isMeant: (target: TargetShop) => boolean) {
  const limit = 100
  let received = 0
  for (let page = 1; ; page++) {
    const { rows, total } = await readTargets(streetId, { zds_type: '', qy_status: '', recordInfo: '' }, page, limit)
    const target = rows.find(isMeant)
    received += rows.length
    if (target || !rows.length || received >= Number(total || received)) return target
  }
}

/** A target has the shop's name and phone number, but not its id. */
const isSameShop = (one: TargetShop, other: CandidateShop) =>
  sameCode(one.user_record_name, other.user_record_name) && sameCode(one.user_contact_phone, other.user_contact_phone)

type TargetState = Record<'zds_type' | 'qy_status', Id>

const stateOf = (target: TargetShop | undefined): TargetState => ({
  zds_type: target?.zds_type ?? '',
  qy_status: target?.qy_status ?? '',
})

export const setTarget = (streetId: Id, shop: CandidateShop, type: Id): Change => ({
  record: changedRecord({
    name: `shop ${shop.user_id} in street ${streetId}`,
    entered: 'nothing',
    read: async () => stateOf(await findTarget(streetId, target => isSameShop(target, shop))),
    isDone: now => sameCode(now.zds_type, type),
  }),
  send: () => call('szMBZD', { id: streetId, user_id: shop.user_id, zds_type: type }),
})

/** The record of a change to a target; one that was removed has no state. */
const targetRecord = (
  streetId: Id,
  targetId: Id,
  shown: Some<TargetState>,
  isDone: (now: TargetState) => boolean,
): ChangedRecord =>
  changedRecord({
    name: `target ${targetId}`,
    entered: 'nothing',
    read: async () => stateOf(await findTarget(streetId, ({ id }) => sameCode(id, targetId))),
    shown,
    isDone,
  })

export const changeTarget = (streetId: Id, target: TargetShop, type: Id): Change => ({
  record: targetRecord(streetId, target.id, stateOf(target), now => sameCode(now.zds_type, type)),
  send: () => call('xgMBZD', { id: target.id, zds_type: type, is_delect: 1 }),
})

/** @param type the type that the page shows goes along */
export const removeTarget = (streetId: Id, target: TargetShop, type: Id): Change => ({
  record: targetRecord(streetId, target.id, stateOf(target), now => now.qy_status === ''),
  send: () => call('xgMBZD', { id: target.id, zds_type: type, is_delect: -1 }),
})

// The targets' agreements

export const readShopAgreement = async (targetId: Id) =>
  dataOf(await call<ShopAgreementData>('zdXY', { zId: targetId }))

/** The provider starts a target's agreement, which it has read: from then on the shop can sign. */
export const startSigning = (streetId: Id, targetId: Id, { zds_type }: ShopAgreementData): Change => ({
  record: targetRecord(
    streetId,
    targetId,
    { qy_status: signingStates.open, zds_type: zds_type || undefined },
    now => Number(now.qy_status) >= signingStates.started,
  ),
  send: () => call('zdsFqqy', { zId: targetId }),
})

/** The provider takes back an agreement that the shop has not signed. */
export const cancelSigning = (streetId: Id, targetId: Id): Change => ({
  record: targetRecord(streetId, targetId, { qy_status: signingStates.started }, now =>
    sameCode(now.qy_status, signingStates.open),
  ),
  send: () => call('zdsQxqs', { zId: targetId }),
})

interface Signature {
  /** What the shop has to sell; the provider can change it until the shop has signed. */
  zds_type?: Id
  waits: boolean
}

/** The shop signs. Its master record names the agreement that waits for it. */
export const signAsShop = (targetId: Id, { zds_type }: ShopAgreementData): Change => ({
  record: changedRecord({
    name: `signature of target ${targetId}`,
    entered: 'nothing',
    async read(): Promise<Signature | undefined> {
      const [agreement, master] = await Promise.all([readShopAgreement(targetId), readMaster(sessionUser()?.userId)])
      return master && { zds_type: agreement?.zds_type, waits: sameCode(master.streetQY, targetId) }
    },
    shown: { zds_type },
    isDone: (now, before) => before.waits && !now.waits,
  }),
  send: () => call('zdsQY', { zId: targetId }),
})

/** The backend decides whether enough targets have signed. */
export const completeSigning = (id: Id): Change => ({
  record: streetRecord(id, { status: streetStates.targets }),
  send: () => call('wcZSQS', { id }),
})

// Salon and video

interface SalonApplication {
  /** "YYYY-MM-DD" */
  sqTime: string
  sqAreaId: Id
  sqAdder: string
}

export const applyForSalon = (id: Id, application: SalonApplication): Change => ({
  record: {
    ...streetRecord(
      id,
      { status: streetStates.salon },
      // Another application may have come first.
      ({ sq_time, sq_adder }) =>
        dateText(sq_time) === dateText(application.sqTime) && sameCode(sq_adder?.trim(), application.sqAdder.trim()),
    ),
    entered: application,
  },
  send: () => call('wcSl', { id, ...application }),
})

export const submitVideo = (id: Id, videoId: Id): Change => ({
  record: streetRecord(id, { status: streetStates.video }, ({ sp_id }) => sameCode(sp_id, videoId)),
  send: () => call('wcSpsc', { id, spId: videoId }),
})

// Figures

export const readStatistics = async (streetId: Id, month: string) =>
  dataOf(await requests.recycling<StreetStatistics>('streetStastics/getData', { streetId, month })) ?? {}

export const readShopFigures = async (streetId: Id, month: string) =>
  rowsOf(await requests.recycling<StreetShopFigures[]>('streetStastics/getDetail', { streetId, month }))
