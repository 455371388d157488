import type { World } from '../practice'
import { userByAccount, type PracticeUser } from '../users'

const chainLabel = '连锁终端'

/** The manager's answer to a terminal that asks to count as a chain store. */
interface StoredChainStore {
  id: string
  /** The terminal, and who applied for it. */
  userId: string
  status: '1' | '-1' | '2'
  remark: string
}

declare module '../practice' {
  interface World {
    /** The newest first. */
    chainStores: StoredChainStore[]
  }
}

export function addLabel({ record }: PracticeUser) {
  const labels = record.userLabel?.split(',').filter(Boolean) ?? []
  record.userLabel = [...new Set([...labels, chainLabel])].join(',')
}

/** What other providers have applied for: one in every state. */
export function addChainStores(world: World) {
  if (world.chainStores) return
  const provider = userByAccount(world, 'provider')!.record.userId
  const terminals = [...world.users.values()].filter(
    ({ record }) => record.userType === 'ZDS' && record.userPid === provider && Number(record.userAuditStatus) === 2,
  )
  const states = ['1', '1', '-1', '2'] as const
  world.chainStores = terminals.slice(-states.length).map((user, at) => {
    const status = states[at]!
    if (status === '2') addLabel(user)
    return {
      id: String(974001 + at),
      userId: user.record.userId,
      status,
      remark: status === '-1' ? '当地市只有2家门店，不符合连锁门店条件' : '',
    }
  })
}
