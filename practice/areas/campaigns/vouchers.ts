/*
 * Keeps vouchers, the shares through which a user gives them away, and a ledger of movements.
 * Sharing takes two calls: open creates an empty share, then attach puts vouchers in; afterwards
 * another user may claim it or the owner cancel it. Whether a voucher is available, shared or
 * expired is not stored but worked out by vouchersOf from dates and open shares. Vouchers in a
 * share are the same objects as in the world's list, and both the lookup and the claim depend on
 * that.
 */
import { no, ok, timeText, type Area, type Handler, type World } from '../../practice'
import { userByAccount } from '../../users'

/**
 * A claim changes userId, while the id stays. gq_time is the last day of use, as text with the
 * year first, so plain string comparison puts days in order.
 */
interface Voucher {
  id: string
  userId: string
  price: number
  /** Where it came from. */
  sm: string
  add_time: string
  gq_time: string
  /** 1 general, 2 for V7 batteries. */
  series: 1 | 2
}

interface VoucherShare {
  id: string
  userId: string
  time: number
  /** 1 open, 2 claimed, 3 cancelled. An open one lapses by itself. */
  type: 1 | 2 | 3
  /**
   * References to entries of world.vouchers, not copies: vouchersOf finds them by identity, and
   * claim changes their owner through them.
   */
  vouchers: Voucher[]
}

/**
 * A line in one user's ledger; price is negative when value leaves the user.
 */
interface VoucherMove {
  userId: string
  info: string
  remark: string
  price: number
  add_time: string
}

declare module '../../practice' {
  interface World {
    vouchers: Voucher[]
    voucherShares: VoucherShare[]
    /** The newest first. */
    voucherMoves: VoucherMove[]
  }
}

const day = 86_400_000
const dayText = (daysFromNow: number) => timeText(Date.now() + daysFromNow * day).slice(0, 10)
/**
 * Rounds to two places, since adding decimals drifts: 0.1 + 0.2 would otherwise show as
 * 0.30000000000000004.
 */
const total = (rows: { price: number }[]) => Number(rows.reduce((all, { price }) => all + price, 0).toFixed(2))

/**
 * A share opened on the 1st can be claimed through the 4th.
 */
const lastDayOf = (share: VoucherShare) => timeText(share.time + 3 * day).slice(0, 10)
/**
 * State 4, lapsed, is derived and never written to type, so no job has to close old shares.
 * Claimed and cancelled shares keep their state however old they are.
 */
const stateOf = (share: VoucherShare) => (share.type === 1 && lastDayOf(share) < dayText(0) ? 4 : share.type)
/**
 * A share still empty between open and attach does not count, so it can be neither listed, claimed
 * nor cancelled.
 */
const isOpen = (share: VoucherShare) => stateOf(share) === 1 && share.vouchers.length > 0
/**
 * The last day itself is still valid.
 */
const isExpired = ({ gq_time }: Voucher) => gq_time < dayText(0)

function vouchersOf({ vouchers, voucherShares }: World, userId: string) {
  // Looks at open shares alone, so cancelling or lapsing gives the vouchers back without touching
  // them.
  const shared = voucherShares.filter(isOpen).flatMap(share => share.vouchers)
  const own = vouchers.filter(voucher => voucher.userId === userId)
  // The three groups do not overlap. A voucher in an open share counts as shared even once it has
  // expired.
  return {
    available: own.filter(voucher => !isExpired(voucher) && !shared.includes(voucher)),
    shared: own.filter(voucher => shared.includes(voucher)),
    expired: own.filter(voucher => isExpired(voucher) && !shared.includes(voucher)),
  }
}

const sums: Handler = ({ fields }, world) => {
  const { available, shared, expired } = vouchersOf(world, fields.nowUserId)
  return ok({ ky: total(available), fx: total(shared), gq: total(expired) })
}

const list: Handler = ({ fields }, world) => {
  const { available, expired } = vouchersOf(world, fields.nowUserId)
  // Status 4 lists expired vouchers of both series; otherwise the series must match as text.
  const found =
    fields.status === '4' ? expired : available.filter(({ series }) => String(series) === fields.fgk_gs_series)
  return ok(found.slice(0, Number(fields.limit)).map(({ userId: _, series: _series, ...voucher }) => voucher))
}

const open: Handler = ({ fields }, { voucherShares }) => {
  // Shares are never removed, so the count only grows and the ids do not repeat. After the four
  // samples the first new one is 8305.
  const id = String(8301 + voucherShares.length)
  voucherShares.unshift({ id, userId: fields.nowUserId, time: Date.now(), type: 1, vouchers: [] })
  return ok({ id })
}

const attach: Handler = ({ fields }, world) => {
  const share = world.voucherShares.find(({ id }) => id === fields.krqFxId)
  // Tests stateOf instead of isOpen, because a share that has just been opened is empty and isOpen
  // would refuse it.
  if (!share || stateOf(share) !== 1) return no('分享已失效')
  // Searches the vouchers of the share's owner, which leaves out those already in an open share or
  // expired.
  const { available } = vouchersOf(world, share.userId)
  const found = fields.ids.split(',').map(id => available.find(voucher => voucher.id === id))
  // One id that is not available refuses the whole request before anything is added.
  if (found.some(voucher => !voucher)) return no('所选Karsto券已分享或已使用')
  share.vouchers.push(...(found as Voucher[]))
  return ok()
}

const openShares: Handler = ({ fields }, { voucherShares }) =>
  ok(
    voucherShares
      .filter(share => share.userId === fields.userId && isOpen(share))
      .map(({ id, time, vouchers }) => ({
        id,
        price: total(vouchers),
        num: vouchers.length,
        add_time: timeText(time),
      })),
  )

const cancel: Handler = ({ fields }, { voucherShares }) => {
  const share = voucherShares.find(({ id }) => id === fields.id)
  if (!share || !isOpen(share)) return no('该分享已被领取或已失效')
  // The vouchers stay listed in the share, so its page can still show them, but they count as
  // available again.
  share.type = 3
  return ok()
}

const shared: Handler = ({ fields }, { voucherShares }) => {
  const share = voucherShares.find(({ id }) => id === fields.id)
  if (!share) return no('分享不存在')
  // State and last day belong to the share and are repeated on each voucher row.
  const rows = share.vouchers.map(({ price, add_time, gq_time }) => ({
    price,
    add_time,
    gq_time,
    type: stateOf(share),
    fx_gq_time: lastDayOf(share),
  }))
  return ok({ list: rows })
}

const nameOf = ({ users }: World, userId: string) => users.get(userId)?.record.userRecordName ?? ''

const claim: Handler = ({ fields: { id, nowUserId } }, world) => {
  const share = world.voucherShares.find(share => share.id === id)
  if (!share || !isOpen(share)) return no('该分享已被领取或已失效')
  if (share.userId === nowUserId) return no('不能领取自己的分享')
  // Closing the share is what makes the vouchers available to the new owner; while open, they
  // would count as shared.
  share.type = 2
  for (const voucher of share.vouchers) voucher.userId = nowUserId
  const price = total(share.vouchers)
  const add_time = timeText()
  const { userId } = share
  // Both sides are booked with the same time and opposite amounts: a share of 20 and 15.5 gives
  // -35.5 to the giver and 35.5 to the taker.
  world.voucherMoves.unshift(
    { userId, info: 'Karsto券转出', remark: `转赠给${nameOf(world, nowUserId)}`, price: -price, add_time },
    { userId: nowUserId, info: 'Karsto券转入', remark: `${nameOf(world, userId)}转赠`, price, add_time },
  )
  return ok()
}

const ledger: Handler = ({ fields }, { voucherMoves }) => {
  // add_time begins with the year and month, so a prefix picks the month.
  const moves = voucherMoves.filter(
    ({ userId, add_time }) => userId === fields.userId && add_time.startsWith(fields.month),
  )
  const kinds = [...new Set(moves.map(({ info }) => info))]
  // Amounts are added with their sign, so a kind that takes value away has a negative sum.
  const list1 = kinds.map(kind => ({ info: kind, price: total(moves.filter(({ info }) => info === kind)) }))
  return ok({ list1, list2: moves.map(({ userId: _, ...move }) => move) })
}

const tradeIn = '以旧换新活动发放'
const card = '生成驻车空调质保卡'

/** The ids of one share of the provider in each state. */
const samples = { open: '8201', claimed: '8202', cancelled: '8203', lapsed: '8204' }

function addSamples(world: World) {
  const idOf = (account: string) => userByAccount(world, account)!.record.userId!
  const [provider, shop] = [idOf('provider'), idOf('shop')]
  // Ids follow the order of the add calls, so the four in inShares get 8101 to 8104. Reordering
  // the calls changes the ids.
  let number = 8100
  // Added 90 days before the last day: the default 60 means 30 days ago, and -4 gives a voucher
  // that expired 4 days ago.
  const add = (userId: string, price: number, sm: string, series: 1 | 2 = 1, lasts = 60): Voucher => ({
    id: String(++number),
    userId,
    price,
    sm,
    add_time: dayText(lasts - 90),
    gq_time: dayText(lasts),
    series,
  })
  // The shares below pick these by position. The third already belongs to the shop because its
  // share is claimed.
  const inShares = [add(provider, 20, card), add(provider, 15.5, tradeIn), add(shop, 30, card), add(provider, 10, card)]
  // Vouchers, shares and moves the world already has are kept.
  world.vouchers ??= [
    ...[add(provider, 30, tradeIn), add(provider, 12.5, card), add(provider, 100, ''), add(provider, 50, card)],
    ...[add(provider, 80, card, 2), add(provider, 60, card, 2)],
    ...[add(provider, 25, tradeIn, 1, -4), add(shop, 40, card), ...inShares],
  ]
  const share = (id: string, daysAgo: number, type: VoucherShare['type'], ...vouchers: Voucher[]) => ({
    id,
    userId: provider,
    time: Date.now() - daysAgo * day,
    type,
    vouchers,
  })
  // The fourth voucher may stand in two shares, since one is cancelled and the other lapsed after
  // 12 days; neither holds it back.
  world.voucherShares ??= [
    share(samples.open, 1, 1, ...inShares.slice(0, 2)),
    share(samples.claimed, 6, 2, inShares[2]),
    share(samples.cancelled, 8, 3, inShares[3]),
    share(samples.lapsed, 12, 1, inShares[3]),
  ]
  const move = (userId: string, info: string, remark: string, price: number, daysAgo: number): VoucherMove => ({
    userId,
    info,
    remark,
    price,
    add_time: timeText(Date.now() - daysAgo * day),
  })
  world.voucherMoves ??= [
    move(provider, 'Karsto券使用', '购买蓄电池抵扣', -45, 0),
    move(provider, card, '驻车空调电池质保卡', 12.5, 1),
    move(provider, '京东白条补贴Karsto券', '', 100, 0),
    move(provider, 'Karsto券转出', `转赠给${nameOf(world, shop)}`, -30, 6),
    move(shop, 'Karsto券转入', `${nameOf(world, provider)}转赠`, 30, 6),
    move(provider, '以旧换新', 'Karsto以旧换新', 30, 33),
    move(provider, 'Karsto券过期', '', -20, 35),
  ]
}

const page = '/activity/karstoTicket'

function claimLinks(world: World) {
  const { userId, userRecordName } = userByAccount(world, 'provider')!.record
  const address = (id: string) => `${page}/share?path=ticket&id=${id}&userId=${userId}&userName=${userRecordName}`
  return [
    { text: '领取分享的Karsto券', as: 'shop', page: address(samples.open) },
    { text: '自己分享的Karsto券', as: 'provider', page: address(samples.open) },
    { text: '已领取的分享', as: 'shop', page: address(samples.claimed) },
    { text: '已取消的分享', as: 'shop', page: address(samples.cancelled) },
    { text: '已过期的分享', as: 'shop', page: address(samples.lapsed) },
  ]
}

export default {
  title: 'Karsto券',
  start: addSamples,
  endpoints: {
    'battery userService/queryUserKrqDataSum': sums,
    'battery userService/queryKrqDataList': list,
    'battery userService/krqFx': open,
    'battery userService/krqFx1': attach,
    'battery userService/krqQxFx': cancel,
    'battery userService/queryKrqFxList': openShares,
    'battery userService/queryKrqFxMx': shared,
    'battery userService/krqFxLq': claim,
    'battery userService/queryKrqLogSum': ledger,
  },
  links: world => [
    { text: 'Karsto券', as: 'provider', page: `${page}/index` },
    { text: '分享中的Karsto券', as: 'provider', page: `${page}/index?current=2` },
    { text: 'Karsto券明细', as: 'provider', page: `${page}/detail` },
    ...claimLinks(world),
  ],
} satisfies Area
