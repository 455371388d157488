import { sum } from '@/common/values/numbers'
import type { Maybe } from '@/common/requests/reply'
import { figure, pair } from '@/common/values/figures'

type Figure = Maybe<string | number>

/** How a provider's preferred shops do in the ZAV campaign; amounts in yuan. */
export interface ZavProviderFigures {
  jp_num?: Figure
  /** Newly opened ones. */
  xk_num?: Figure
  /** Warranty cards. */
  month_zbk?: Figure
  year_zbk?: Figure
  /** The rewards for new shops, and for those that keep buying. */
  xk_month_money?: Figure
  hy_month_money?: Figure
  xk_year_money?: Figure
  hy_year_money?: Figure
}

/** A preferred shop in one month. */
export interface ZavShopRow {
  user_record_name?: string
  audit_time?: Maybe<string>
  month_zbk?: Figure
  year_zbk?: Figure
  /** The provider's reward for opening it. */
  xk_money?: Figure
}

export function providerCells(of: ZavProviderFigures): [name: string, value: Figure][] {
  const rewards = [sum(of.xk_month_money, of.hy_month_money), sum(of.xk_year_money, of.hy_year_money)]
  return [
    ['优选终端数量', of.jp_num],
    ['新开优选终端', of.xk_num],
    ['本月/年质保卡量', pair(of.month_zbk, of.year_zbk)],
    ['本月/年奖励金额', rewards.join('/')],
  ]
}

export const shopCells = ({ month_zbk, year_zbk, xk_money }: ZavShopRow) => [
  pair(month_zbk, year_zbk),
  figure(xk_money),
]
