/*
 * Turns a provider's campaign figures into labelled values for display: a short summary, and one
 * table by shop and one by product. In both tables a row's figures stand in the order of `heads`,
 * which has no entry for the name, so a column must be changed in both places.
 */
import { isSet } from '@/common/values/codes'
import { listIn } from '@/common/requests/reply'
import { figure, pair } from '@/common/values/figures'
import type { TradeInProviderFigures } from './calls'

type Figure = Parameters<typeof figure>[0]

/**
 * The first two values go out unformatted, while the cells of `tablesOf` are already formatted.
 */
export const summaryOf = (of: TradeInProviderFigures): [name: string, value: Figure][] => [
  ['总限量', of.countTotal],
  ['已采购', of.countBuy],
  ['已配送/奖励券金额', pair(of.countSend, of.totalPrize)],
]

/** What a provider's shops have bought, by shop and by product: the columns and their rows. */
export const tablesOf = ({ zdList, pxList }: TradeInProviderFigures) => [
  {
    title: '按终端统计',
    heads: ['已采购', '已配送/奖励券金额'],
    rows: listIn(zdList).map(({ userName, countBuy, countSend, prize }) => ({
      name: userName,
      figures: [figure(countBuy), pair(countSend, prize)],
    })),
  },
  {
    title: '按品型统计',
    heads: ['限量', '采购量', '配送量/奖励券金额'],
    rows: listIn(pxList).map(({ product, countTotal, countBuy, countSend, prize }) => ({
      name: product,
      figures: [isSet(countTotal) ? String(countTotal) : '', figure(countBuy), pair(countSend, prize)],
    })),
  },
]
