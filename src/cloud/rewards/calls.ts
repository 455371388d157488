/*
 * Reads reward and penalty rows with the month reader of the return goods, so an account without
 * an id gets no rows and no request is sent.
 */
import { isSet } from '@/common/values/codes'
import { readMonth } from '@/cloud/returnGoods/calls'
import type { MonthQuestion } from '@/cloud/returnGoods/monthRows'
import type { RewardPenaltyRow } from './records'

const operation = 'queryXCXTradeOrderJFBT'

/**
 * The question's `status` is not passed on.
 */
export const readRewards = ({ month, search }: MonthQuestion) =>
  readMonth<RewardPenaltyRow>(operation, month, { tradeOrderNo: search })

/** One order's. Without its key the answer would be another order. */
export const readReward = async (month: string, returnId: string) =>
  isSet(returnId) ? (await readMonth<RewardPenaltyRow>(operation, month, { hhId: returnId }))[0] : undefined
