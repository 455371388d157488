import type { Change } from '@/common/records/action'
import { changedRecord } from '@/common/records/recordChange'
import { patient, requests } from '@/common/requests/backend'
import { isSet, sameCode } from '@/common/values/codes'
import { unlessRefused } from '@/common/requests/quietly'
import { brokenText, dataOf, listIn, Refusal, rowsOf } from '@/common/requests/reply'
import { neededUserId, sessionUser } from '@/common/session/current'
import { exact, sum } from '@/common/values/numbers'
import {
  isShare,
  stateOf,
  type LedgerSum,
  type SharedVoucher,
  type VoucherLogEntry,
  type VoucherRecord,
  type VoucherShareRow,
  type VoucherSums,
  type VoucherTab,
} from './vouchers'

const ownId = () => sessionUser()?.userId

export const readSums = async () =>
  dataOf(await requests.recycling<VoucherSums>('userService/queryUserKrqDataSum', { nowUserId: ownId() }, patient)) ??
  {}

/** All vouchers come at once. One that is listed twice is worth its price once. */
export async function readVouchers({ status, series }: VoucherTab) {
  const known = new Set<string>()
  const isNew = ({ id }: VoucherRecord) => !isSet(id) || (!known.has(String(id)) && known.add(String(id)))
  return rowsOf(
    await requests.recycling<VoucherRecord[]>(
      'userService/queryKrqDataList',
      {
        nowUserId: ownId(),
        status,
        limit: 999,
        ...(series && { fgk_gs_series: series }),
      },
      patient,
    ),
  ).filter(isNew)
}

/** The user's own shares that are neither claimed nor over. */
export const readShares = async () =>
  rowsOf(
    await requests.recycling<VoucherShareRow[]>('userService/queryKrqFxList', { userId: ownId(), type: 1 }, patient),
  )

/** What a share holds; the state of the first voucher is the share's. */
export async function readShare(id: unknown) {
  const fields = { id, nowUserId: ownId() }
  return listIn(
    dataOf(await requests.recycling<{ list?: SharedVoucher[] }>('userService/queryKrqFxMx', fields, patient))?.list,
  )
}

/** Opens a share without vouchers. One that stays empty does no harm. */
export async function openShare() {
  const reply = await requests.recycling<{ id?: string | number }>(
    'userService/krqFx',
    { nowUserId: neededUserId() },
    patient,
  )
  const id = dataOf(reply)?.id
  if (!isSet(id)) throw new Refusal(reply, brokenText)
  return id!
}

/** A share whose link is out, and what belongs into it. */
export interface SentShare {
  id: string | number
  vouchers: string[]
  price: string
}

/** How many vouchers a share of the user's own holds. */
async function countIn(id: unknown) {
  const listed = (await readShares()).find(share => sameCode(share.id, id))
  if (listed) return Number(listed.num)
  // It leaves the list as soon as somebody has claimed it.
  const held = (await unlessRefused(readShare(id))) ?? []
  return isShare(held, 'claimed') ? held.length : 0
}

export const isAttached = async ({ id, vouchers }: SentShare) => (await countIn(id)) === vouchers.length

/**
 * @param isNew the share was opened a moment ago: without a read its vouchers follow the link before the phone drops the
 *   page for another app
 */
export function attachVouchers(share: SentShare, isNew: boolean): Change {
  let isEmpty = isNew
  return {
    record: changedRecord({
      name: `vouchers in share ${share.id}`,
      entered: 'nothing',
      async read() {
        const count = isEmpty ? 0 : await countIn(share.id)
        isEmpty = false
        return { count }
      },
      shown: { count: 0 },
      isDone: ({ count }) => count === share.vouchers.length,
    }),
    send: () => requests.recycling('userService/krqFx1', { ids: share.vouchers, krqFxId: share.id }, patient),
  }
}

export const cancelShare = (id: string | number): Change => ({
  record: changedRecord({
    name: `voucher share ${id}`,
    entered: 'nothing',
    async read() {
      const state = stateOf(await readShare(id))
      // One whose vouchers never arrived is listed as open, and has no state.
      return state && { state }
    },
    shown: { state: 'open' },
    isDone: ({ state }) => state === 'cancelled',
  }),
  send: () => requests.recycling('userService/krqQxFx', { id }, patient),
})

export const claimShare = (id: string): Change => ({
  record: changedRecord({
    name: `claim of voucher share ${id}`,
    entered: 'nothing',
    async read() {
      const [vouchers, sums] = await Promise.all([readShare(id), readSums()])
      return {
        state: stateOf(vouchers),
        worth: sum(...vouchers.map(({ price }) => price)).toString(),
        available: exact(sums.ky).toString(),
      }
    },
    shown: { state: 'open' },
    // Somebody else may have claimed it: the user's own sum must have grown by it.
    isDone: (now, before) =>
      now.state === 'claimed' && exact(now.available).gte(exact(before.available).plus(before.worth)),
  }),
  maybeDone: '网络异常，请在“我的”-“其他服务”-“Karsto券”板块查看是否到账',
  send: () => requests.recycling('userService/krqFxLq', { id, nowUserId: neededUserId() }, patient),
})

export async function readLedger(month: string) {
  const fields = { userId: ownId(), month }
  const data = dataOf(
    await requests.recycling<{ list1?: LedgerSum[]; list2?: VoucherLogEntry[] }>(
      'userService/queryKrqLogSum',
      fields,
      patient,
    ),
  )
  return { sums: listIn(data?.list1), entries: listIn(data?.list2) }
}
