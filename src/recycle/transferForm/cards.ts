import { exact } from '@/common/values/numbers'
import { listIn } from '@/common/requests/reply'
import type { CampaignWarrantyCard } from '../orders/records'
import type { TransferStockLine } from './lines'

// Stock lines of one shop share its warranty cards. The cards are only shown: none goes out with the order.

const idOf = (card: CampaignWarrantyCard) => String(card.warranty_id || card.warranty_no)

/** The first `count` of a line's cards that nobody holds. */
function freeCards(line: TransferStockLine, count: number, held: CampaignWarrantyCard[]) {
  const ids = new Set(held.map(idOf))
  return listIn(line.warrantList)
    .filter(card => !ids.has(idOf(card)) && ids.add(idOf(card)))
    .slice(0, Math.max(0, count))
}

/** The cards that a line takes for its count, while other lines hold theirs. */
export const cardsFor = (line: TransferStockLine, held: CampaignWarrantyCard[]) =>
  freeCards(line, exact(line.goodsCount).toNumber(), held)

/** Deals the cards anew: earlier lines choose first. */
export function dealCards(lines: TransferStockLine[]) {
  const held: CampaignWarrantyCard[] = []
  return lines.map(line => {
    const usewarr = cardsFor(line, held)
    held.push(...usewarr)
    return { ...line, usewarr }
  })
}

/** The cards that the lines use up, and how many different ones they have in all. */
export function cardTotals(lines: TransferStockLine[]) {
  const used: CampaignWarrantyCard[] = []
  for (const line of lines) used.push(...freeCards(line, line.usewarr.length, used))
  return { used, total: new Set(lines.flatMap(line => listIn(line.warrantList).map(idOf))).size }
}
