import { sameCode } from '@/common/values/codes'
import type { Tone } from '@/common/values/tones'
import type { MonthBill } from './records'

const states: Record<string, { state: string; tone: Tone }> = {
  1: { state: '新建', tone: 'under-way' },
  2: { state: '待商家确认', tone: 'waiting' },
  3: { state: '待结算', tone: 'under-way' },
  4: { state: '已结算', tone: 'done' },
  5: { state: '已作废', tone: 'closed' },
}

/** For `StateText`. */
export const billState = ({ dtStatus }: MonthBill) => states[dtStatus ?? '']

/** The overview tells the dealer only what is on its way to it. */
export const shortBillState = (bill: MonthBill) =>
  ['2', '3', '4'].includes(String(bill.dtStatus)) ? billState(bill) : { state: '未结算', tone: 'closed' as const }

export const billPayWay = ({ payType }: MonthBill) =>
  ({ 1: '抵扣货款', 2: '现金支付' })[String(payType ?? '') as '1' | '2'] ?? ''

export const payWayChoices = [
  { text: '现金结算', value: '2' },
  { text: '抵扣货款(抵扣采购蓄电池货款)', value: '1' },
]

export const waitsForDealer = (bill: MonthBill | undefined) => sameCode(bill?.dtStatus, 2)
