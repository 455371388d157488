import { exact, rounded } from '@/common/values/numbers'
import type { CampaignGoods, CampaignProgress } from './calls'

export const fewestPieces = 3
export const pointsPerPiece = 350

export const percentOf = ({ saledCount, actCount }: CampaignProgress) =>
  exact(actCount).gt(0) ? rounded(exact(saledCount).times(100).div(exact(actCount)), 1) : '0'

/** By what a SKU has before its "/": classes of digits alone come first, rising, the others as they came. */
export function groupGoods(rows: CampaignGoods[]) {
  const groups = new Map<string, CampaignGoods[]>()
  for (const row of rows) {
    const [goodsClass] = String(row.goodsSku ?? '').split('/')
    groups.set(goodsClass, [...(groups.get(goodsClass) ?? []), row])
  }
  const rank = (goodsClass: string) => (/^\d+$/.test(goodsClass) ? Number(goodsClass) : Number.MAX_SAFE_INTEGER)
  return [...groups].sort(([one], [other]) => rank(one) - rank(other))
}
