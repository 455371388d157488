import { isSet } from '@/common/values/codes'
import { exact } from '@/common/values/numbers'
import type { PictureName } from '@/common/pictures/pictures'
import type { Maybe } from '@/common/requests/reply'

/** What a certified shop has for exchange. */
export interface CardRewardCounts {
  /** Its warranty cards. */
  zbkNum?: Maybe<string | number>
  /** Set once the prize has been exchanged. */
  GIFT_BAG9?: Maybe<string | number>
  GIFT_BAG10?: Maybe<string | number>
}

export interface CardPrize {
  bagType: 'GIFT_BAG9' | 'GIFT_BAG10'
  title: string
  cards: number
  picture: PictureName
}

export const cardPrizes: CardPrize[] = [
  { bagType: 'GIFT_BAG9', title: 'Karsto股份冲锋衣', cards: 42, picture: 'campaigns/prize-jacket' },
  { bagType: 'GIFT_BAG10', title: '客户折叠休息椅', cards: 30, picture: 'campaigns/prize-chair' },
]

export const isExchanged = (counts: CardRewardCounts, { bagType }: CardPrize) => isSet(counts[bagType])
export const hasEnough = ({ zbkNum }: CardRewardCounts, { cards }: CardPrize) => exact(zbkNum).gte(cards)
