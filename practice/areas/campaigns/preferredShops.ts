/*
 * Reports how a provider's shops do in a campaign, as totals and as a list of shops. Both calls
 * pick the shops by who is asking and build their rows with rowOf, so a shop's cards and reward
 * follow the same rules in each. The totals take the current month, the list the month that the
 * page sends.
 */
import type { ZavProviderFigures, ZavShopRow } from '@/campaigns/preferredShops/figures'
import { monthOf } from '@/common/values/dates'
import { ok, type Area, type World } from '../../practice'
import { fits, isFound, total, type Fields } from '../../sales/answer'
import type { PracticeUser } from '../../users'
import { shopsOf, someOf } from '../youdian/certified'

/** A provider's shops; a manager's are those of all providers. */
const campaignShopsOf = (world: World, { userId }: Fields) => {
  // An unknown user is no manager and falls back to the match by provider id.
  const isManager = world.users.get(userId)?.record.userType === 'YWJL'
  return shopsOf(world, provider => isManager || provider === userId)
}

/** Every third shop was opened during the campaign. */
const isNew = ({ record }: PracticeUser) => Number(record.userId) % 3 === 0

function rowOf(shop: PracticeUser, month: string) {
  const cards = someOf(shop.record.userId, month, 9)
  // The remainder plus 1 runs from 1 to 9, so the month fits behind the written 0: id 12 gives
  // 2023-04. The year's figure is this month and the one before. A new shop earns 0 without cards,
  // 20 for fewer than 4 and 50 from 4 on; an older shop earns 0.
  return {
    user_record_name: shop.record.userRecordName,
    audit_time: `2023-0${(Number(shop.record.userId) % 9) + 1}-18 10:24:06`,
    month_zbk: cards,
    year_zbk: cards + someOf(shop.record.userId, monthOf(month, -1), 9),
    xk_money: !isNew(shop) || !cards ? 0 : cards < 4 ? 20 : 50,
  } satisfies ZavShopRow
}

const page = '/activity/ZAV'

export default {
  title: 'ZAV优选终端活动',
  after: ['network', 'youdian'],
  endpoints: {
    'battery userService/queryFwsZavAct': ({ fields }, world) => {
      const shops = campaignShopsOf(world, fields)
      const rows = shops.map(shop => rowOf(shop, monthOf(Date.now())))
      // Summed once and used twice: the year's reward is this sum plus 90.
      const rewards = total(rows, row => row.xk_money)
      return ok({
        jp_num: shops.length,
        xk_num: shops.filter(isNew).length,
        month_zbk: total(rows, row => row.month_zbk),
        year_zbk: total(rows, row => row.year_zbk),
        xk_month_money: rewards,
        hy_month_money: 120,
        xk_year_money: rewards + 90,
        hy_year_money: 340,
      } satisfies ZavProviderFigures)
    },
    'battery userService/queryZdsZavActList': ({ fields }, world) =>
      ok(
        campaignShopsOf(world, fields)
          .filter(shop => fits(fields.userType, isNew(shop) ? 1 : 0))
          .map(shop => rowOf(shop, fields.nowMonth))
          .filter(row => isFound(fields.recordName, [row.user_record_name])),
      ),
  },
  links: [
    { text: 'ZAV优选终端活动', as: 'provider', page: `${page}/FWS-YWJL` },
    { text: 'ZAV优选终端活动（业务经理）', as: 'manager', page: `${page}/FWS-YWJL` },
    { text: '优选终端明细', as: 'provider', page: `${page}/detail` },
    { text: '优选终端明细（600 家）', as: 'largeProvider', page: `${page}/detail` },
  ],
} satisfies Area
