import { dateText } from '@/common/values/dates'
import { isKnown } from '@/common/values/figures'
import { exact, sum } from '@/common/values/numbers'
import { listIn, type Maybe } from '@/common/requests/reply'

// The campaign pays a fixed amount of cash for every warranty card.

type Figure = Maybe<string | number>

/** The user's campaign, as it comes with the log-in. */
interface CardCashCampaign {
  /** Yuan for each card. */
  amount?: Figure
  start_time?: string | null
  end_time?: string | null
}

/** The cards of one party. */
export interface CampaignCardCounts {
  nowCount?: Figure
  allCount?: Figure
  /** Only the number 0 says that it has not enrolled. */
  isCYact?: Figure
  user_record_name?: string | null
}

/** A shop gets its own counts; a provider those in `fwsData`, and the counts of its shops. */
export interface CampaignFigures extends CampaignCardCounts {
  fwsData?: Maybe<CampaignCardCounts>
  zdsData?: Maybe<CampaignCardCounts[]>
}

declare module '@/common/session/records' {
  interface LoginReply {
    cyActMap?: Maybe<CardCashCampaign>
  }
}

export const hasEnrolled = (counts: CampaignCardCounts) => counts.isCYact !== 0

/** The exact product; no text while the cards or the amount are not known. */
export const rewardOf = (cards: Figure, amount: Figure) =>
  isKnown(cards) && isKnown(amount) ? exact(cards).times(exact(amount)).toFixed() : ''

/** The cards of all shops, and what those that have not enrolled would get. */
export function sumsOf(zdsData: Maybe<CampaignCardCounts[]>, amount: Figure) {
  const shops = listIn(zdsData)
  const total = (rows: CampaignCardCounts[], name: 'nowCount' | 'allCount') =>
    sum(...rows.map(row => row[name])).toFixed()
  return {
    nowCount: total(shops, 'nowCount'),
    allCount: total(shops, 'allCount'),
    unenrolledReward: rewardOf(
      total(
        shops.filter(shop => !hasEnrolled(shop)),
        'allCount',
      ),
      amount,
    ),
  }
}

/** "2024年03月01日". */
export const campaignDay = (time: string | null | undefined) => dateText(time?.split(' ')[0], 'YYYY年MM月DD日')
