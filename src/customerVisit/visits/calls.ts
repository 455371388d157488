import type { Change } from '@/common/records/action'
import { changedRecord, Changed, setsOnly } from '@/common/records/recordChange'
import { callSales, type Fields } from '@/common/requests/backend'
import { Missing, needed } from '@/common/requests/failure'
import { unlessRefused } from '@/common/requests/quietly'
import { accepted, anyDataOf, brokenText, dataOf, payloadOf, Refusal, type Reply } from '@/common/requests/reply'
import { isSet, sameCode } from '@/common/values/codes'
import type { CurrentPlace } from '@/common/forms/place'
import { NetworkError } from '@/platform/http'
import type { FoundAt } from './range'
import { visitKinds, visitorOf, type VisitCustomer, type VisitKind, type VisitRecord } from './records'

/** In whose name the requests of a visit go out: never in nobody's. */
function neededVisitor(kind: VisitKind) {
  const { visitorId, visitorName } = visitorOf(kind)
  return { visitorId: needed(visitorId, '登录已失效，请重新登录'), visitorName }
}

/** The user's own visit at a customer that is not signed out; nothing when there is none. */
async function readOpenVisit(kind: VisitKind, visitedUserId: unknown): Promise<VisitRecord | undefined> {
  const fields = { visitorId: neededVisitor(kind).visitorId, visitedUserId, visitType: kind }
  const visit = dataOf(await callSales<VisitRecord>('/vlmVisit/getHasVisiting', fields, 'GET'))
  return visit?.visitSignInTime ? visit : undefined
}

/** A visit of anybody, open or finished. */
export const readVisit = async (visitNo: unknown, visitType: unknown) =>
  anyDataOf(await callSales<VisitRecord>('/vlmVisit/queryVisitInfo', { visitNo, visitType }, 'GET'))

const isSignedOut = ({ visitStatus, visitSignOutTime }: VisitRecord) =>
  sameCode(visitStatus, 2) || Boolean(visitSignOutTime)

/**
 * The open visit in which a form goes on. A refusal doesn't say that there is none: then the visit that the form belongs
 * to is asked for itself, and without one the sign-in shows it.
 *
 * @param visitNo of the visit that the form belongs to
 */
export async function findOpenVisit(kind: VisitKind, visitedUserId: unknown, visitNo: unknown) {
  const open = await unlessRefused(readOpenVisit(kind, visitedUserId))
  if (open || !isSet(visitNo)) return open
  const visit = await readVisit(visitNo, kind)
  if (visit && isSignedOut(visit)) return undefined
  if (!visit?.visitSignInTime) throw new Missing(brokenText)
  return visit
}

/**
 * `found` gives the visit when only its record has shown it.
 *
 * @param find gives the visitor's place, or nothing where nobody can sign in
 * @param address stands in place of the one that the map service gave
 */
export function signIn(
  kind: VisitKind,
  { user_id }: VisitCustomer,
  find: () => Promise<CurrentPlace | undefined>,
  address?: string,
) {
  let place: CurrentPlace | undefined
  let open: VisitRecord | undefined
  const change: Change<VisitRecord> = {
    record: changedRecord({
      name: `visit ${kind} to ${user_id}`,
      entered: 'nothing',
      async read() {
        open = await readOpenVisit(kind, user_id)
        return { isOpen: Boolean(open) }
      },
      shown: { isOpen: false },
      isDone: () => Boolean(open),
    }),
    before: async () => Boolean((place = await find())),
    async send() {
      const reply = await callSales<VisitRecord>('/vlmVisit/visitSignIn', {
        ...neededVisitor(kind),
        visitedUserId: user_id,
        visitSignInLng: place?.longitude,
        visitSignInLat: place?.latitude,
        visitSignInAddr: address || place?.address,
        visitType: kind,
      })
      const opened = payloadOf(reply)
      // Without its number the visit can't go on: it has to be looked up, as after a lost answer.
      if (accepted(reply) && !(isSet(opened?.visitNo) && isSet(opened?.[visitKinds[kind].key])))
        throw new NetworkError()
      return reply
    },
  }
  return { change, found: () => open }
}

/** Whom and what the record of a visit names. */
interface Visit {
  kind: VisitKind
  customer: VisitCustomer
  /** Its number or its id, as the kind wants it. */
  record: VisitRecord
}

function recordFields({ kind, customer, record }: Visit, fields: Fields) {
  const { key } = visitKinds[kind]
  const parties = key === 'visitNo' && {
    visitorId: neededVisitor(kind).visitorId,
    visitedUserId: customer.user_id,
  }
  return { [key]: needed(record[key], brokenText), ...parties, ...fields }
}

export const saveVisit = (visit: Visit, fields: Fields): Change => ({
  record: setsOnly(`entries of visit ${visit.record[visitKinds[visit.kind].key]}`, fields),
  send: async () => callSales(`/vlmVisit/${visitKinds[visit.kind].record}`, recordFields(visit, fields)),
})

export interface Departure extends FoundAt {
  fields: Fields
}

/**
 * Stores the record once more, then closes the visit. `refused` gives the words for a refusal of either.
 *
 * @param stored the record as the last try of the same page has stored it
 */
export function signOut(visit: Visit, { fields, place, near }: Departure, stored: { text?: string }) {
  const { kind, record } = visit
  const text = JSON.stringify(fields)
  let refusedRecord: Reply | undefined
  const change: Change<VisitRecord> = {
    record: changedRecord({
      name: `visit ${record.visitNo}`,
      // `stored` tells what of them the visit holds.
      entered: 'nothing',
      async read() {
        const now = await readVisit(record.visitNo, kind)
        return now && { isSignedOut: isSignedOut(now) }
      },
      shown: { isSignedOut: false },
      isDone: now => now.isSignedOut && stored.text === text,
    }),
    async before() {
      const reply = await saveVisit(visit, fields).send()
      if (accepted(reply)) return void (stored.text = text)
      refusedRecord = reply
      throw new Refusal(reply)
    },
    send: () =>
      callSales<VisitRecord>('/vlmVisit/visitSignOut', {
        visitNo: record.visitNo,
        visitSignOutLng: place.longitude,
        visitSignOutLat: place.latitude,
        visitSignOutAddr: place.address,
        visitSignOutType: near ? '2' : '1',
        ...(visitKinds[kind].oil && { visitType: kind }),
      }),
  }
  function refused(refusal: Refusal) {
    const { refused: words, oil } = visitKinds[kind]
    const { reply, message } = refusal
    if (refusal instanceof Changed) return '该拜访已签退，之后的修改未保存'
    if (reply !== refusedRecord) return words || message
    // The records of oil visits say why only with this status.
    return oil && !('status' in reply && sameCode(reply.status, 500)) ? '签退失败' : message
  }
  return { change, refused }
}

/** Where a store lies, as it was picked on the map. The same place twice does no harm. */
export interface StorePlace {
  /** GCJ-02. */
  userLat: number
  userLng: number
  userAddress: string
}

export const moveStore = (kind: VisitKind, { user_id }: VisitCustomer, place: StorePlace): Change => ({
  record: setsOnly(`place of store ${user_id}`, place),
  send: async () =>
    callSales('/vlmVisit/updateVlmUserAddress', {
      userId: user_id,
      visitorId: neededVisitor(kind).visitorId,
      ...place,
    }),
})
