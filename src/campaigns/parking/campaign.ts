import type { Navigation } from '@/app/page'
import { startPurchase } from '@/common/trade/purchase'
import type { Maybe } from '@/common/requests/reply'

/** The batteries that count for a user, as the backend counts them. */
export interface ParkingRewardSummary {
  /** Can be rewarded. */
  kjl?: Maybe<string | number>
  /** Rewarded. */
  yjl?: Maybe<string | number>
  /** Waiting for their reward. */
  djl?: Maybe<string | number>
  startTime?: Maybe<string>
  endTime?: Maybe<string>
}

/** The campaign as shops or providers see it. */
export interface ParkingCampaign {
  /** The field that names the user. */
  idField: 'zdsId' | 'fwsId'
  /** Yuan for each battery. */
  rate: number
  slogan: string
  rule: string
  /** Leads to a shop's list of its batteries. */
  hasCodes?: boolean
  order(navigation: Navigation): void
}

export const campaignModels = '6-QWD-180MF、6-QWD-200MF、6-QWD-220MF、N200、N220'

export const shopCampaign: ParkingCampaign = {
  idField: 'zdsId',
  rate: 15,
  slogan: '每售出1只活动电池并生成质保卡，奖励15元',
  rule: '活动期间，服务商通过APP向终端商配送活动型号的电池，终端商每向车主售出1只并生成质保卡，奖励15元。',
  hasCodes: true,
  order({ openPage }) {
    // For itself: an earlier order for a shop must not lend its buyer.
    startPurchase()
    openPage('/sfa/pages/placeOrder/placeOrder')
  },
}

export const providerCampaign: ParkingCampaign = {
  idField: 'fwsId',
  rate: 5,
  slogan: '每扫码配送1只活动电池给终端商，奖励5元',
  rule: '活动期间，服务商通过APP扫码向终端商配送活动型号的电池，配送完成后每只奖励5元，以服务商可奖励电池总数为限。',
  order: ({ openPage }) => openPage('/pages/zdsList/zdsList', { zckt: 1, dkxd: 1 }),
}
