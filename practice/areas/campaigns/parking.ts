/*
 * Shows the reward state of batteries for parking air conditioners, as a summary and as three tabs
 * of codes. Both calls only read world.parkingBatteries, which is filled with samples at the
 * start, and neither asks who is calling.
 */
import type { ParkingBatteryRow } from '@/campaigns/parking/batteries'
import type { ParkingRewardSummary } from '@/campaigns/parking/campaign'
import { labelAddress } from '../../cloud/goods'
import { daysAgo, ok, timeText, type Area, type Handler } from '../../practice'

declare module '../../practice' {
  interface World {
    /** The batteries that `shop` got from `provider`; every shop and provider sees them as its own. */
    parkingBatteries: ParkingBatteryRow[]
  }
}

const day = 86_400_000
const models = ['6-QWD-180MF', '6-QWD-200MF', '6-QWD-220MF', 'N200', 'N220']
/**
 * Codes are 113 apart: the first ends in 4100371, the second in 4100484.
 */
const codeOf = (at: number) => `KT26QWD${String(4100371 + at * 113)}`

/** 12 rewarded, 2 with trouble, 6 without a card. */
const sampleBatteries = () =>
  Array.from({ length: 20 }, (_, at): ParkingBatteryRow => {
    // Indexes 0 to 11 get state 2, index 12 gets 1, index 13 gets 3, and the other six an empty
    // state, which also leaves their time empty.
    const state = at < 12 ? 2 : at < 13 ? 1 : at < 14 ? 3 : ''
    return {
      barcode: codeOf(at),
      goods_name: `Karsto蓄电池 ${models[at % models.length]}（驻车空调专用）`,
      zds_lq: state,
      zds_lq_time: state && daysAgo(at + 1),
    }
  })

/**
 * States 1 and 3 share the second tab; the empty state falls through to the third.
 */
const tabOf = ({ zds_lq }: ParkingBatteryRow) => (zds_lq === 2 ? 1 : zds_lq ? 2 : 3)

const summary: Handler = (_request, { parkingBatteries }) => {
  const count = (state: unknown) => parkingBatteries.filter(({ zds_lq }) => zds_lq === state).length
  // State 3 is left out of the first figure: the samples give 20 - 1 = 19, with 12 rewarded and 1
  // waiting.
  return ok({
    kjl: parkingBatteries.length - count(3),
    yjl: count(2),
    djl: count(1),
    startTime: daysAgo(40),
    endTime: timeText(Date.now() + 50 * day),
  } satisfies ParkingRewardSummary)
}

/**
 * An empty search text is part of every code, so it keeps the whole tab.
 */
const batteries: Handler = ({ fields: { barcode, type } }, { parkingBatteries }) =>
  ok(parkingBatteries.filter(row => tabOf(row) === Number(type) && row.barcode.includes(barcode)))

const page = '/activity/parkingAirConditioner'

export default {
  title: '驻车空调活动',
  start(world) {
    world.parkingBatteries ??= sampleBatteries()
  },
  endpoints: {
    'battery userService/queryZcktFFHJ': summary,
    'battery userService/queryZDSkjlBarcode': batteries,
  },
  links: [
    { text: '驻车空调活动（终端商）', as: 'shop', page: `${page}/indexZDS` },
    { text: '驻车空调活动（服务商）', as: 'provider', page: `${page}/indexFWS` },
    { text: '可享受奖励电池条码', as: 'shop', page: `${page}/detail` },
  ],
  codes: [{ text: '驻车空调活动电池（已奖励）', code: labelAddress(codeOf(0)) }],
} satisfies Area
