import { withQuery } from '@/app/registry'
import { exact, sum } from '@/common/values/numbers'
import type { Maybe } from '@/common/requests/reply'
import { entryPage } from '@/common/session/home'
import type { SessionUser } from '@/common/session/records'

type Figure = Maybe<string | number>

/** A voucher of the maker (Karsto券), worth a sum in yuan. */
interface Voucher {
  price: Figure
  /** The first and the last day of its validity. */
  add_time?: string
  gq_time?: string
}

export interface VoucherRecord extends Voucher {
  id: string | number
  /** Where it came from. */
  sm?: string
}

export const validity = ({ add_time, gq_time }: Voucher) => `有效期：${add_time ?? ''}~${gq_time ?? ''}`

/** 1 available, 4 expired. */
type VoucherListStatus = 1 | 4

export interface VoucherTab {
  title: string
  /** Which vouchers it lists. Without it the tab lists the open shares. */
  status?: VoucherListStatus
  /** Of the available ones: 1 the general vouchers, 2 the V7 series. */
  series?: 1 | 2
  /** What heads a voucher's card. */
  titleOf?(voucher: VoucherRecord): string
}

const ownTitle = ({ sm }: VoucherRecord) => sm && (sm.includes('以旧换新') ? '以旧换新券' : 'Karsto券')

export const voucherTabs: VoucherTab[] = [
  { title: '可用', status: 1, series: 1, titleOf: voucher => ownTitle(voucher) || '' },
  { title: 'V7可用', status: 1, series: 2, titleOf: ({ price }) => `Karsto券${price || 0}元` },
  { title: '分享中' },
  { title: '已过期', status: 4, titleOf: () => 'Karsto券' },
]

export interface VoucherSums {
  /** Available, in open shares, expired. */
  ky?: Figure
  fx?: Figure
  gq?: Figure
}

/** An open share in the sharer's list. */
export interface VoucherShareRow {
  id: string | number
  price: Figure
  /** How many vouchers it holds. */
  num: Figure
  add_time?: string
}

/** A voucher as the receiver of a share sees it. */
export interface SharedVoucher extends Voucher {
  type?: Figure
  /** The last day on which the share can be claimed. */
  fx_gq_time?: string
}

const shareStates = ['open', 'claimed', 'cancelled', 'lapsed'] as const
type VoucherShareState = (typeof shareStates)[number]

/** The first voucher's state stands for the whole share; an empty one has none. */
export const stateOf = ([first]: SharedVoucher[]): VoucherShareState | undefined => shareStates[Number(first?.type) - 1]

export const isShare = (vouchers: SharedVoucher[], ...states: VoucherShareState[]) =>
  states.some(state => state === stateOf(vouchers))

/** What the log-in pages carry to the page where a share is claimed. */
export const claimQuery = (ticketId: unknown, ticketUserId: unknown, ticketUserName: unknown) => ({
  path: 'ticket',
  ticketId,
  ticketUserId,
  ticketUserName,
})

export const shareCard = (id: unknown, price: Figure, { userId, recordName }: SessionUser) => ({
  title: `${recordName ?? ''}给你发了${price || 0}元的Karsto券`,
  path: withQuery(entryPage, claimQuery(id, userId, recordName)),
})

/** The month's sum of one kind of movement. */
export interface LedgerSum {
  info: string
  price: Figure
}

export interface VoucherLogEntry extends LedgerSum {
  remark?: string
  add_time?: string
}

/** The figures of a month in their order, each with the kind of movement that it sums up; the rest goes into "其他入". */
const ledgerKinds = {
  质保卡: '生成驻车空调质保卡',
  转赠入: 'Karsto券转入',
  以旧换新: '以旧换新',
  其他入: '',
  转赠出: 'Karsto券转出',
  购电池: 'Karsto券使用',
  过期: 'Karsto券过期',
}

/** Of several rows of one kind the last counts. */
export function ledgerFigures(sums: LedgerSum[]) {
  const known = Object.values(ledgerKinds).filter(Boolean)
  const others = sum(...sums.filter(({ info }) => !known.includes(info)).map(({ price }) => price)).toString()
  const figures = Object.entries(ledgerKinds).map(([label, kind]) => {
    const last = sums.filter(({ info }) => info === kind).at(-1)
    return [label, kind ? last?.price || 0 : others]
  })
  return Object.fromEntries(figures) as Record<keyof typeof ledgerKinds, Figure>
}

export const isOutgoing = ({ price }: VoucherLogEntry) => exact(price).lt(0)
