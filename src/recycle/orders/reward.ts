import { exact, sum } from '@/common/values/numbers'
import { isDecimal } from '../amounts'
import type { CampaignWarrantyCard, Figure, OutOrderLine } from './records'

/** The two battery types that rewards and coupons know. */
export const above80 = '汽车电池80AH以上'
export const below80 = '汽车电池80AH以下'

/** By `isKR`: the brand's name and the yuan for each battery. */
export const brands: Record<string, { text: string; above: number; below: number }> = {
  1: { text: 'Karsto自营品牌', above: 8, below: 5 },
  2: { text: '非Karsto自营品牌', above: 7, below: 4 },
}

const countsOf = (lines: OutOrderLine[], type: string) =>
  lines.filter(line => line.og_goods_type === type).map(line => line.og_goods_num)

/** How many batteries of the two types the lines hold. */
export const carBatteries = (lines: OutOrderLine[]) =>
  sum(...[...countsOf(lines, above80), ...countsOf(lines, below80)].filter(isDecimal)).toNumber()

/** The cards that a receipt uses: among as many as there are batteries, those with a reward price. */
export function usedCards(cards: CampaignWarrantyCard[], lines: OutOrderLine[]) {
  const batteries = carBatteries(lines)
  return cards.filter((card, at) => at < batteries && !exact(card.reward_price).eq(0))
}

/** The reward for so many batteries, the large ones first. A line without a count still takes one place. */
export function rewardOf(lines: OutOrderLine[], paid: number, isKR: Figure | undefined) {
  const brand = brands[String(isKR)]
  if (!brand) return 0
  const places = (type: string) =>
    countsOf(lines, type).reduce<number>((all, count) => all + Math.max(1, Math.ceil(exact(count).toNumber())), 0)
  const above = Math.min(paid, places(above80))
  const below = Math.min(paid - above, places(below80))
  return above * brand.above + below * brand.below
}
