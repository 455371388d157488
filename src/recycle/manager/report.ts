import { exact } from '@/common/values/numbers'
import type { Figure } from '../orders/records'

/** The figures of the warranty-card campaign among a manager's units. */
export interface CampaignReport {
  zds_count?: Figure
  fws_count?: Figure
  /** Batteries. */
  warranty_count?: Figure
  /** Cards that orders hold, and those used up. */
  occupy_count?: Figure
  complete_count?: Figure
  order_count?: Figure
  /** The reward that is due, and what of it is paid. */
  reward_price?: Figure
  pay_price?: Figure
}

/** An empty amount counts as 0; with one that is missing nothing can be worked out. */
function stillToPay({ reward_price, pay_price }: CampaignReport) {
  if ([reward_price, pay_price].some(amount => Number.isNaN(Number(amount)))) return 0
  return exact(reward_price).minus(exact(pay_price)).toFixed()
}

const row = (label: string, figure: Figure | undefined) => ({ label, value: Number(figure) ? figure : 0 })

/** Who and what takes part, then the rewards. */
export const reportGroups = (report: CampaignReport) => [
  [
    row('已参与活动终端商数', report.zds_count),
    row('已参与活动回收服务商数', report.fws_count),
    row('参与活动总电池数', report.warranty_count),
    row('已占用电子质保卡张数', report.occupy_count),
    row('已使用电子质保卡数', report.complete_count),
    row('参与活动订单数', report.order_count),
  ],
  [
    row('应奖励金额', report.reward_price),
    row('已发放奖励金额', report.pay_price),
    row('待发放奖励金额', stillToPay(report)),
  ],
]
