import type { Change } from '@/common/records/action'
import { patient, requests } from '@/common/requests/backend'
import { isSet, sameCode } from '@/common/values/codes'
import { unlessRefused } from '@/common/requests/quietly'
import { brokenText, dataOf, listIn, Refusal, rowsOf } from '@/common/requests/reply'
import { sessionUser } from '@/common/session/current'
import { neededUserId } from '@/common/session/current'
import {
  isShare,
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

export async function isAttached({ id, vouchers }: SentShare) {
  const listed = (await readShares()).find(share => sameCode(share.id, id))
  if (listed) return sameCode(listed.num, vouchers.length)
  // It leaves the list as soon as somebody has claimed it.
  const held = (await unlessRefused(readShare(id))) ?? []
  return isShare(held, 'claimed') && held.length === vouchers.length
}

export const attachVouchers = (share: SentShare): Change => ({
  key: ['krqFx1', share.id, share.vouchers],
  send: () => requests.recycling('userService/krqFx1', { ids: share.vouchers, krqFxId: share.id }, patient),
  isDone: () => isAttached(share),
})

export const cancelShare = (id: string | number): Change => ({
  key: ['krqQxFx', id],
  send: () => requests.recycling('userService/krqQxFx', { id }, patient),
  isDone: async () => isShare(await readShare(id), 'cancelled'),
})

/** After a lost answer the share tells that it was claimed, but not by whom. */
export const claimShare = (id: string): Change => ({
  key: ['krqFxLq', id],
  send: () => requests.recycling('userService/krqFxLq', { id, nowUserId: neededUserId() }, patient),
  isDone: async () => isShare(await readShare(id), 'claimed'),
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
