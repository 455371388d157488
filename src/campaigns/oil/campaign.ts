import type { Maybe } from '@/common/requests/reply'
import type { RuleSection } from '@/components/content/RulesCard.vue'
import type { CampaignGoodsRow } from '@/sfa/cart/campaignCart'
import { periodText } from '../texts'
import { tiers } from './reward'

type Figure = Maybe<string | number>

/** What the rules tell of both readers' records. */
interface Terms {
  actStartTime?: Maybe<string>
  actEndTime?: Maybe<string>
  /** The gift battery. */
  zpGoodsName?: Maybe<string>
}

export interface OilCampaignHead extends Terms {
  id?: Figure
  /** The gift's id within the campaign. */
  actGoodsId?: string | number
  zpGoodsSku?: string | number
  /** Cases that can still be bought. */
  remainingJyCount?: Figure
  /** Yuan earned so far. */
  rewardAmountTotal?: Figure
}

/** The price is that of a case. */
interface OilGoodsRow extends CampaignGoodsRow {
  goods_price?: Figure
}

export interface OilCampaign {
  actData?: Maybe<OilCampaignHead>
  actGoodsData?: Maybe<OilGoodsRow[]>
}

interface OilShopRow {
  userRecordName?: string
  /** Cases bought. */
  jyCount?: Figure
  /** Gift batteries delivered, and those still to come. */
  xdcPsCount?: Figure
  xdcNoPsCount?: Figure
  actRewardAmount?: Figure
}

/** The campaign among the shops of one provider. */
export interface OilProviderFigures {
  actTotalData?: Maybe<
    Terms & {
      /** Cases in the campaign, those left, and those that its shops have bought. */
      initJyTotal?: Figure
      remainingJyCount?: Figure
      actJyToTalCount?: Figure
      actXdcPsToTalCount?: Figure
      actXdcNoPsToTalCount?: Figure
      /** The oils, as one text. */
      actGoodsData?: Maybe<string>
    }
  >
  actZdsListData?: Maybe<OilShopRow[]>
}

/** A count on cards: everything above the hundreds shares the first. */
export function cardsOf(count: Figure) {
  const digits = String(count ?? '')
  return [digits.slice(0, -3), ...digits.slice(-3)].filter(Boolean)
}

export function rulesOf({ actStartTime, actEndTime, zpGoodsName }: Terms, oils: string): RuleSection[] {
  const rewards = tiers.map(tier => `${tier.cases}箱机油送${tier.batteries}只蓄电池+${tier.yuan}元红包`)
  return [
    {
      points: [
        `活动时间：${periodText(actStartTime, actEndTime)}`,
        `参与条件：终端商通过本活动页面报单，且服务商完成配送。每单${rewards.join('，')}`,
        `活动机油：${oils}`,
        `赠送蓄电池型号：${zpGoodsName ?? ''}`,
        '红包由服务商线下垫付',
        '活动数量有限，先到先得',
      ],
    },
  ]
}
