import { globalData } from '@/app/globalData'
import type { Change } from '@/common/records/action'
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
  type CandidateTerminal,
  type ProviderAgreementData,
  type StreetCounts,
  type StreetShopFigures,
  type StreetStatistics,
  type TargetTerminal,
  type TerminalAgreementData,
} from './records'

type Id = string | number

const call = <Data>(name: string, fields: Fields) => requests.recycling<Data>(`streetDataService/${name}`, fields)

// Streets

export const readStreets = async (page: number, limit: number) =>
  pageOf(await call<BrandStreet[]>('queryStreetData', { userId: sessionUser()?.userId, page, limit }))

export interface StreetQuestion {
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

const isPast = ({ status }: BrandStreet, state: number) => Number(status) > state

// The provider's agreement

export const readProviderAgreement = async (id: Id) => dataOf(await call<ProviderAgreementData>('myXY', { id }))

/** Offered while the street waits for it: one that has moved on was signed. */
export const signStreet = (id: Id): Change => ({
  key: ['myQY', String(id)],
  send: () => call('myQY', { id }),
  isDone: async () => isPast(await readStreet(id), streetStates.toSign),
})

// Target terminals

export const readCandidates = async (id: Id, recordInfo: string, page: number, limit: number) =>
  pageOf(await call<CandidateTerminal[]>('queryCheckMBZD', { id, recordInfo, page, limit }))

export interface TargetQuestion {
  zds_type: Id
  qy_status: Id
  recordInfo: string
}

export const readTargets = async (id: Id, question: TargetQuestion, page: number, limit: number) =>
  pageOf(await call<TargetTerminal[]>('queryMBZD', { id, ...question, page, limit }))

/** Looks through all targets of a street; nothing when none of them is meant. */
async function findTarget(streetId: Id, isMeant: (target: TargetTerminal) => boolean) {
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
const isSameShop = (one: TargetTerminal, other: CandidateTerminal) =>
  sameCode(one.user_record_name, other.user_record_name) && sameCode(one.user_contact_phone, other.user_contact_phone)

export const setTarget = (streetId: Id, shop: CandidateTerminal, zds_type: Id): Change => ({
  key: ['szMBZD', String(streetId), String(shop.user_id), String(zds_type)],
  send: () => call('szMBZD', { id: streetId, user_id: shop.user_id, zds_type }),
  isDone: async () =>
    Boolean(await findTarget(streetId, target => isSameShop(target, shop) && sameCode(target.zds_type, zds_type))),
  // A candidate with a type is a target already.
  heldBefore: sameCode(shop.zds_type, zds_type),
})

export const changeTarget = (streetId: Id, target: TargetTerminal, zds_type: Id): Change => ({
  key: ['xgMBZD', String(target.id), String(zds_type)],
  send: () => call('xgMBZD', { id: target.id, zds_type, is_delect: 1 }),
  isDone: async () => sameCode((await findTarget(streetId, ({ id }) => sameCode(id, target.id)))?.zds_type, zds_type),
  heldBefore: sameCode(target.zds_type, zds_type),
})

/** @param zds_type the type that the page shows goes along */
export const removeTarget = (streetId: Id, target: TargetTerminal, zds_type: Id): Change => ({
  key: ['removeTarget', String(target.id)],
  send: () => call('xgMBZD', { id: target.id, zds_type, is_delect: -1 }),
  isDone: async () => !(await findTarget(streetId, ({ id }) => sameCode(id, target.id))),
})

// The targets' agreements

export const readTerminalAgreement = async (zId: Id) => dataOf(await call<TerminalAgreementData>('zdXY', { zId }))

const signingState = async (streetId: Id, zId: Id) =>
  Number((await findTarget(streetId, ({ id }) => sameCode(id, zId)))?.qy_status)

/** The provider starts a target's agreement: from then on the shop can sign. */
export const startSigning = (streetId: Id, zId: Id): Change => ({
  key: ['zdsFqqy', String(zId)],
  send: () => call('zdsFqqy', { zId }),
  isDone: async () => (await signingState(streetId, zId)) >= signingStates.started,
})

/** The provider takes back an agreement that the shop has not signed. */
export const cancelSigning = (streetId: Id, zId: Id): Change => ({
  key: ['zdsQxqs', String(zId)],
  send: () => call('zdsQxqs', { zId }),
  isDone: async () => (await signingState(streetId, zId)) === signingStates.open,
})

/** The shop signs. Its master record names the agreement that waits for it. */
export const signAsTerminal = (zId: Id): Change => ({
  key: ['zdsQY', String(zId)],
  send: () => call('zdsQY', { zId }),
  async isDone() {
    const master = await readMaster(sessionUser()?.userId)
    return Boolean(master) && !sameCode(master?.streetQY, zId)
  },
  heldBefore: !sameCode(globalData.baseUserInfo?.streetQY, zId),
})

/** The backend decides whether enough targets have signed. */
export const completeSigning = (id: Id): Change => ({
  key: ['wcZSQS', String(id)],
  send: () => call('wcZSQS', { id }),
  isDone: async () => isPast(await readStreet(id), streetStates.terminals),
})

// Salon and video

export interface SalonApplication {
  /** "YYYY-MM-DD" */
  sqTime: string
  sqAreaId: Id
  sqAdder: string
}

export const applyForSalon = (id: Id, application: SalonApplication): Change => ({
  key: ['wcSl', String(id), application],
  send: () => call('wcSl', { id, ...application }),
  async isDone() {
    const street = await readStreet(id)
    // Another application may have come first.
    return (
      isPast(street, streetStates.salon) &&
      dateText(street.sq_time) === dateText(application.sqTime) &&
      sameCode(street.sq_adder?.trim(), application.sqAdder.trim())
    )
  },
})

export const submitVideo = (id: Id, spId: Id): Change => ({
  key: ['wcSpsc', String(id), String(spId)],
  send: () => call('wcSpsc', { id, spId }),
  async isDone() {
    const street = await readStreet(id)
    return isPast(street, streetStates.video) && sameCode(street.sp_id, spId)
  },
})

// Figures

export const readStatistics = async (streetId: Id, month: string) =>
  dataOf(await requests.recycling<StreetStatistics>('streetStastics/getData', { streetId, month })) ?? {}

export const readShopFigures = async (streetId: Id, month: string) =>
  rowsOf(await requests.recycling<StreetShopFigures[]>('streetStastics/getDetail', { streetId, month }))
