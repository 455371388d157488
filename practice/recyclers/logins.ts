import { md5 } from 'js-md5'
import type { BatteryAccount } from '@/common/session/records'
import type { World } from '../practice'
import { practicePassword } from '../users'

declare module '../practice' {
  interface World {
    /** The digests of the passwords that were set, by user; everybody else has `practicePassword`. */
    recyclingPasswords: Map<string, string>
    /** "number code" of every log-in by SMS code: the start page sends the same form again. */
    acceptedCodes: Set<string>
  }
}

/** Those in a state that needs attention, and the three identities of one number. */
export const sampleLogins = {
  unregistered: '100821',
  underReview: '100822',
  rejected: '100823',
  locked: '100824',
  severalOutlet: '100825',
  severalRecycler: '100826',
  severalDriver: '100827',
}

export const sharedMobile = '13800000125'

/** Every account that the recycling log-in knows: the records themselves, for handlers that change them. */
export const recyclingAccounts = ({ recyclingUsers, users }: World): BatteryAccount[] => [
  ...[...recyclingUsers.values()].map(user => user.battery),
  ...[...users.values()].flatMap(({ record, accounts }) => (record.userType === 'YG' ? [] : (accounts.battery ?? []))),
]

export const recyclingAccountOf = (world: World, userId: string | undefined) =>
  recyclingAccounts(world).find(account => account.userId === userId)

export const accountsByMobile = (world: World, mobile: string) =>
  mobile ? recyclingAccounts(world).filter(account => account.userMobile === mobile) : []

export const passwordFits = (world: World, userId: string, digest: string) =>
  digest === (world.recyclingPasswords.get(userId) ?? md5(practicePassword).toUpperCase())

/** The identities of one number share their password. */
export function setPassword(world: World, mobile: string, digest: string) {
  for (const { userId } of accountsByMobile(world, mobile)) world.recyclingPasswords.set(userId, digest)
}

const platformNames: Record<string, string> = {
  HSWD: '回收网点',
  SCZX: '收储中心',
  JZZYD: '集中转运点',
  SCZX_SJ: '司机',
  HSGC: '回收工厂',
  SQHSS: '授权回收商',
  JXS: '经销商',
}

export const identitiesOf = (world: World, mobile: string) =>
  accountsByMobile(world, mobile).map(({ userId, sysPlatform, token }) => ({
    userId,
    platform: sysPlatform,
    platformName: platformNames[sysPlatform] ?? sysPlatform,
    token,
  }))
