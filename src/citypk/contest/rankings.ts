import { isSet } from '@/common/values/codes'
import { exact, rounded } from '@/common/values/numbers'
import { listIn, type Maybe } from '@/common/requests/reply'
import type { ContestRankRow, Statistics } from './records'
import type { Figure } from './rules'

/** By the order in which the server sends the boards. */
const titles = ['W1周赛榜单', 'W2周赛榜单', 'W3周赛榜单', '出圈赛榜单', '总决赛榜单']

/** Minutes, from a thousand on hours. */
export function averageText(value: Figure) {
  if (value == null || value === '') return '--'
  return exact(value).gt(999) ? `${rounded(exact(value).div(60))}h` : `${rounded(value)}min`
}

/** "MM-DD"; of a range its last day. */
const dayText = (days: Maybe<string>) => (days || '').split(' - ').at(-1)!.split('-').slice(1).join('-')

const shown = (value: Figure) => (isSet(value) ? value : '--')

const rowOf = ({ nameType, add_day, order_effect_ave, effect_rank, jl }: ContestRankRow) => ({
  name: nameType,
  isStage: nameType !== '每日',
  day: dayText(add_day),
  average: averageText(order_effect_ave),
  rank: shown(effect_rank),
  reward: shown(jl),
})

/** The rows and boards of a provider or of its city, the newest first. */
export function rankingsOf(statistics: Statistics, isOfProvider: boolean) {
  const rows = listIn(isOfProvider ? statistics.dealerPMList : statistics.cityPMList)
  const boards = listIn(isOfProvider ? statistics.dealerBDList : statistics.cityBDList)
  return {
    rows: rows.map(rowOf).reverse(),
    boards: boards
      .map(({ mybd, otherbd }, at) => ({
        title: titles[at],
        leaders: listIn(otherbd).map(({ shop_name, city_name }) => (isOfProvider ? shop_name : city_name)),
        ownRank: shown((mybd || {}).effect_rank),
      }))
      .reverse(),
    city: isOfProvider ? undefined : boards.map(({ mybd }) => (mybd || {}).city_name).find(Boolean),
  }
}
