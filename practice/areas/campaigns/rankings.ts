/*
 * Answers the monthly ranking boards and a provider's list of sales warnings from the users in the
 * practice world. Board requests of type 1 to 6 are handled here, and the rest are passed on to
 * the handler being extended. The figures come from someOf and volumeOf, and nothing in the world
 * is changed.
 */
import type { BoardReply, SalesWarningRow } from '@/campaigns/rankings/boards'
import { monthOf } from '@/common/values/dates'
import type { Extension } from '../../area'
import { ok, type Area, type Handler, type Link } from '../../practice'
import { isCertified, shopsOf, someOf, volumeOf } from '../youdian/certified'

/** Certified shops stand on boards 1 and 2, providers on 3 to 6; what else is asked for are the reward plans. */
const monthlyBoard: Extension = ({ fields: { nowMonth, userId, type } }, { users }, next) => {
  // A missing or unreadable type becomes NaN, fails both comparisons and goes to next like a
  // reward plan.
  const kind = Number(type)
  if (!(kind >= 1 && kind <= 6)) return next()
  const rows = [...users.values()]
    .filter(user => (kind <= 2 ? user.record.userType === 'ZDS' && isCertified(user) : user.record.userType === 'FWS'))
    .map(({ record }) => ({
      id: record.userId,
      user_record_name: record.userRecordName,
      data1: someOf(record.userId, nowMonth, 40 * kind),
      ...(kind === 3 && { data2: someOf(record.userId, nowMonth, 200) / 2 }),
    }))
    .sort((one, other) => other.data1 - one.data1)
    .map((row, at) => ({ ...row, ph: at + 1 }))
  // Places are given before the cut to 20, so a user in place 35 is absent from list but still
  // gets its own row with ph 35.
  return ok({ list: rows.slice(0, 20), user: rows.find(({ id }) => id === userId) } satisfies BoardReply)
}

/**
 * Mean of the figures for the month offsets -1, -2 and -3, which leaves the current month out: 10,
 * 12 and 15 give 12.33, sent as '12.3'.
 */
const averageOf = (userId: string) =>
  [1, 2, 3].reduce((total, month) => total + someOf(userId, monthOf(Date.now(), -month), 18), 0) / 3

const salesWarning: Handler = ({ fields: { userId } }, world) =>
  ok(
    shopsOf(world, provider => provider === userId)
      .filter(isCertified)
      .map((shop, at): SalesWarningRow => ({
        user_record_name: shop.record.userRecordName,
        zbkNum: averageOf(shop.record.userId).toFixed(1),
        // Whoever joined last has not signed a volume yet.
        rz_qy_month: at ? Math.round(volumeOf(shop) / 12) : '',
      })),
  )

const link = (text: string, as: string, page: string): Link => ({ text, as, page: `/activity/monthlyRanking/${page}` })

export default {
  title: '月度评优',
  after: ['youdian'],
  endpoints: { 'battery zbkController/queryFWSYgList': salesWarning },
  extends: { 'battery zbkController/queryPHListdata': monthlyBoard },
  links: [
    link('服务商月度评优', 'provider', 'fws'),
    link('认证店月度评优', 'shop', 'rzd'),
    link('认证店销量预警', 'provider', 'warning'),
    link('认证店销量预警（600 家）', 'largeProvider', 'warning'),
  ],
} satisfies Area
