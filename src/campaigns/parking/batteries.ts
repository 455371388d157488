import type { Maybe } from '@/common/requests/reply'
import type { Tone } from '@/common/values/tones'

/** 1 trouble with the bound account, 2 rewarded, 3 another shop issued the card; without one there is no card yet. */
type ParkingRewardState = 1 | 2 | 3

/** A battery of the campaign that was delivered to a shop. */
export interface ParkingBatteryRow {
  barcode: string
  goods_name?: Maybe<string>
  zds_lq?: Maybe<ParkingRewardState | `${ParkingRewardState}`>
  /** Since when its reward is in that state. */
  zds_lq_time?: Maybe<string>
}

const rewardStates: Record<ParkingRewardState, { state: string; tone: Tone }> = {
  1: { state: '微信绑定异常，定时发放', tone: 'waiting' },
  2: { state: '已奖励', tone: 'done' },
  3: { state: '其他商家生成了质保卡', tone: 'closed' },
}

export const rewardStateOf = ({ zds_lq }: ParkingBatteryRow) =>
  (zds_lq && rewardStates[zds_lq]) || { state: '未生成质保卡', tone: 'waiting' as const }

/** Their position, counted from 1, is the `type` that is asked for. */
export const batteryTabs = ['已奖励', '奖励异常', '未生成质保卡']
