import type { Maybe } from '@/common/requests/reply'

/** 1 trouble with the bound account, 2 rewarded, 3 another shop issued the card; without one there is no card yet. */
export type ParkingAcRewardState = 1 | 2 | 3

/** A battery of the campaign that was delivered to a shop. */
export interface ParkingAcBatteryRow {
  barcode: string
  goods_name?: Maybe<string>
  zds_lq?: Maybe<ParkingAcRewardState | `${ParkingAcRewardState}`>
  /** Since when its reward is in that state. */
  zds_lq_time?: Maybe<string>
}

const rewardStates: Record<ParkingAcRewardState, string> = {
  1: '微信绑定异常，定时发放',
  2: '已奖励',
  3: '其他商家生成了质保卡',
}

export const rewardStateOf = ({ zds_lq }: ParkingAcBatteryRow) => (zds_lq && rewardStates[zds_lq]) || '未生成质保卡'

/** Their position, counted from 1, is the `type` that is asked for. */
export const batteryTabs = ['已奖励', '奖励异常', '未生成质保卡']
