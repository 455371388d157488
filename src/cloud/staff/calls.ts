import type { Change } from '@/common/records/action'
import { callOrderServer, type OrderServerCall } from '@/common/requests/backend'
import { isSet, sameCode } from '@/common/values/codes'
import { dataOf, payloadOf, rowsOf } from '@/common/requests/reply'
import { cloudAccount } from '@/common/session/current'
import { ownDealerId } from '@/cloud/jobs/caller'
import type { NetworkUserRow, StaffStatus, SubProviderProfile, SubProviderRow } from './records'

const callDealers = <Data>(optCode: string, fields: OrderServerCall) =>
  callOrderServer<Data>('dealer.frame.dealer', optCode, fields)

/** Whose people these are; empty without an account, and then nothing is asked. */
export const ownDealer = () => String(cloudAccount().d_id ?? '')

/** The staff whose names hold the text. */
export async function readStaff(userName = ''): Promise<NetworkUserRow[]> {
  const uPid = ownDealer()
  return uPid ? rowsOf(await callDealers<NetworkUserRow[]>('getNetWorkUserListByPidNoPage', { uPid, userName })) : []
}

export async function readSubProviders(keyWords: string): Promise<SubProviderRow[]> {
  const dPid = ownDealer()
  return dPid ? rowsOf(await callDealers<SubProviderRow[]>('queryDealerListNoPage', { keyWords, dPid })) : []
}

/**
 * One staff member. Several may have the same name: the id decides.
 *
 * @param byName the only one of exactly that name will do where none has the id
 */
export async function readMember(userId: string, name: string, byName: boolean) {
  const withId = (rows: NetworkUserRow[]) => rows.find(row => sameCode(row.userId, userId))
  const rows = (await readStaff(name)).filter(row => isSet(row.userId))
  const found = withId(rows)
  if (found || !byName) return found
  // Renamed since: a colleague may have the former name.
  const renamed = isSet(userId) ? withId(await readStaff()) : undefined
  if (renamed) return renamed
  const [named, ...others] = rows.filter(row => sameCode(row.userTrueName, name))
  return others.every(row => sameCode(row.userId, named.userId)) ? named : undefined
}

/** What is saved of a staff member. */
export interface StaffMember {
  userImgId: string | number
  userName: string
  userMobile: string
  userSex: string | number
  userStatus: StaffStatus | number | ''
}

const change = (optCode: string, member: object) => callDealers(optCode, { dId: ownDealerId(), userArray: [member] })

export const addMember = (member: StaffMember): Change => ({
  send: () => change('addNetworkUser', member),
  maybeDone: '网络异常，员工可能已添加，请返回列表查看',
})

const pictureOf = ({ userImgId }: NetworkUserRow) => (isSet(userImgId) ? String(userImgId) : '')

const isSaved = (row: NetworkUserRow | undefined, member: StaffMember) =>
  row !== undefined &&
  String(row.userTrueName ?? '') === member.userName &&
  String(row.userMobile ?? '') === member.userMobile &&
  pictureOf(row) === pictureOf(member) &&
  String(row.userSex ?? '') === String(member.userSex) &&
  String(row.userStatus ?? '') === String(member.userStatus)

export function saveMember(before: NetworkUserRow, member: StaffMember): Change {
  const { userId } = before
  return {
    // A reload may find the same codes as numbers.
    key: ['updateNetworkUser', userId, Object.values(member).map(String)],
    send: () => change('updateNetworkUser', { userId, ...member }),
    isDone: async () =>
      isSaved(
        (await readStaff()).find(row => sameCode(row.userId, userId)),
        member,
      ),
    heldBefore: isSaved(before, member),
  }
}

export const deleteMember = ({ userId }: NetworkUserRow): Change => ({
  key: ['deleteNetworkUser', userId],
  send: () => change('deleteNetworkUser', { userId }),
  isDone: async () => !(await readStaff()).some(row => sameCode(row.userId, userId)),
})

/** A profile counts whatever code came with it, but not without its id: a remark would go to nobody. */
export async function readSubProvider(userId: string) {
  if (!isSet(userId)) return undefined
  const reply = await callDealers<SubProviderProfile>('getNetworkUserInfoByUserId', { userId })
  const profile = payloadOf(reply)
  if (profile?.dealerInfo && isSet(profile.dealerInfo.dId)) return { ...profile, dealerInfo: profile.dealerInfo }
  // Throws what a refusal says.
  dataOf(reply)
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
  return area && [area.provinceName, area.cityName, area.areaName].join('-')
}

/** @param userId by which the profile is read again */
export function saveRemark(userId: string, dId: unknown, before: string, dNameRemark: string): Change {
  return {
    key: ['updateDealerNameRemarkByDid', dId, dNameRemark],
    send: () => callDealers('updateDealerNameRemarkByDid', { dNameRemark, dId }),
    async isDone() {
      const profile = await readSubProvider(userId)
      return profile !== undefined && (profile.dealerInfo.dNameRemark ?? '') === dNameRemark
    },
    heldBefore: before === dNameRemark,
  }
}
