/*
 * Reads and changes a dealer's staff, and reads its sub-providers with their profiles, areas and
 * remarks. Lists are asked for under the account's own dealer id and come back empty without one.
 * Adding, changing and deleting a member each give a change whose record reads the whole staff
 * list again to judge the outcome, while `change` does the sending. A remark's change carries just
 * the new text and no reader.
 */
import { withQuery } from '@/app/registry'
import type { Change } from '@/common/records/action'
import { callOrderServer, type OrderServerCall } from '@/common/requests/backend'
import { isSet, sameCode } from '@/common/values/codes'
import { dataOf, payloadOf, rowsOf } from '@/common/requests/reply'
import { cloudAccount } from '@/common/session/current'
import { ownDealerId } from '@/cloud/jobs/caller'
import { addedRow } from '@/common/records/addedRow'
import { removedRow } from '@/common/records/removedRow'
import { changedRecord, hasFields, setsOnly } from '@/common/records/recordChange'
import type { StaffRow, StaffStatus, SubProviderProfile, SubProviderRow } from './records'

const callDealers = <Data>(optCode: string, fields: OrderServerCall) =>
  callOrderServer<Data>('dealer.frame.dealer', optCode, fields)

/** Whose people these are; empty without an account, and then nothing is asked. */
export const ownDealer = () => String(cloudAccount().d_id ?? '')

/** The staff whose names hold the text. */
export async function readStaff(userName = ''): Promise<StaffRow[]> {
  const dealerId = ownDealer()
  return dealerId
    ? rowsOf(await callDealers<StaffRow[]>('getNetWorkUserListByPidNoPage', { uPid: dealerId, userName }))
    : []
}

export async function readSubProviders(keyWords: string): Promise<SubProviderRow[]> {
  const dealerId = ownDealer()
  return dealerId
    ? rowsOf(await callDealers<SubProviderRow[]>('queryDealerListNoPage', { keyWords, dPid: dealerId }))
    : []
}

/**
 * One staff member. Several may have the same name: the id decides.
 *
 * @param byName the only one of exactly that name will do where none has the id
 */
export async function readMember(userId: string, name: string, byName: boolean) {
  // Looks for the id among the rows of the name search first, which takes one request. The full
  // list is read only if that fails, `byName` allows a substitute and there is an id to look for.
  const withId = (rows: StaffRow[]) => rows.find(row => sameCode(row.userId, userId))
  const rows = (await readStaff(name)).filter(row => isSet(row.userId))
  const found = withId(rows)
  if (found || !byName) return found
  // Renamed since: a colleague may have the former name.
  const renamed = isSet(userId) ? withId(await readStaff()) : undefined
  if (renamed) return renamed
  const [named, ...others] = rows.filter(row => sameCode(row.userTrueName, name))
  // Rows that repeat one id are still one person: ids 7 and 7 give the first row, 7 and 9 give
  // undefined. With no row of that name `others` is empty, so `every` is true without touching
  // `named`, and the result is undefined too.
  return others.every(row => sameCode(row.userId, named.userId)) ? named : undefined
}

/** What is saved of a staff member. */
interface StaffMember {
  userImgId: string | number
  userName: string
  userMobile: string
  userSex: string | number
  userStatus: StaffStatus | number | ''
}

/**
 * Turns a listed row into the shape that is saved: `userTrueName` becomes `userName`, a numeric
 * mobile becomes text, and null or missing values become ''.
 */
export const memberOf = (row: StaffRow): StaffMember => ({
  userImgId: row.userImgId ?? '',
  userName: row.userTrueName ?? '',
  userMobile: String(row.userMobile ?? ''),
  userSex: row.userSex ?? '',
  userStatus: row.userStatus ?? '',
})

/**
 * The member travels as a list of one, under the id from `ownDealerId`, not the one from
 * `ownDealer` that the lists are read with.
 */
const change = (optCode: string, member: object) => callDealers(optCode, { dId: ownDealerId(), userArray: [member] })

export const addMember = (member: StaffMember): Change => ({
  record: addedRow({
    name: 'new staff member',
    listedOn: withQuery('/cloud/pages/personalList/storeStaffList', { type: 'staff' }),
    entered: member,
    readRows: () => readStaff(),
    idOf: row => row.userId,
    // What is entered has no id yet, so the new row is recognised by its mobile number.
    isThisOne: row => sameCode(row.userMobile, member.userMobile),
  }),
  send: () => change('addNetworkUser', member),
})

type UserId = StaffRow['userId']
/** Empty once the member is no longer listed. */
type MemberState = Partial<StaffMember & { userId: UserId }>

export const changeMember = (row: StaffRow, edits: Partial<StaffMember>): Change => ({
  record: changedRecord({
    name: `staff member ${row.userId}`,
    entered: edits,
    async read(): Promise<MemberState> {
      // Read without a name, since an edit may change the name and a search for the former one
      // could then miss the row.
      const now = (await readStaff()).find(other => sameCode(other.userId, row.userId))
      return now ? { userId: row.userId, ...memberOf(now) } : {}
    },
    shown: { userId: row.userId },
    isDone: now => hasFields(now, edits),
  }),
  // Later spreads win: the listed row, then the state just read, then the edits. If only the name
  // is edited and the mobile has changed on the server meanwhile, the new mobile is kept. Without
  // `now` the listed row fills the gaps.
  send: (now?: MemberState) => change('updateNetworkUser', { userId: row.userId, ...memberOf(row), ...now, ...edits }),
})

export const deleteMember = (userId: UserId): Change => ({
  record: removedRow(
    `staff member ${userId}`,
    () => readStaff(),
    row => sameCode(row.userId, userId),
  ),
  send: () => change('deleteNetworkUser', { userId }),
})

/** A profile counts whatever code came with it, but not without its id: a remark would go to nobody. */
export async function readSubProvider(userId: string) {
  if (!isSet(userId)) return undefined
  const reply = await callDealers<SubProviderProfile>('getNetworkUserInfoByUserId', { userId })
  const profile = payloadOf(reply)
  // Setting `dealerInfo` again carries the check into the type, so `LoadedProfile` has it without
  // null.
  if (profile?.dealerInfo && isSet(profile.dealerInfo.dId)) return { ...profile, dealerInfo: profile.dealerInfo }
  // Throws what a refusal says.
  dataOf(reply)
  // Reached when the reply was no refusal but held no usable profile.
  return undefined
}

export type LoadedProfile = NonNullable<Awaited<ReturnType<typeof readSubProvider>>>

interface AreaParents {
  provinceName?: string
  cityName?: string
  areaName?: string
}

export async function readAreaName(areaId: unknown) {
  if (!isSet(areaId)) return undefined
  const area = dataOf(await callOrderServer<AreaParents>('auto.frame.base', 'queryAreaParentByAreaId', { areaId }))
  // A missing part leaves its place empty: province A and area C without a city give "A--C".
  return area && [area.provinceName, area.cityName, area.areaName].join('-')
}

export const saveRemark = (dealerId: unknown, dNameRemark: string): Change => ({
  record: setsOnly(`remark on dealer ${dealerId}`, { dNameRemark }),
  // Here `dId` is the dealer that the remark is about, whereas `change` fills it with the user's
  // own.
  send: () => callDealers('updateDealerNameRemarkByDid', { dNameRemark, dId: dealerId }),
})
