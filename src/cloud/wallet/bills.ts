import { sameCode } from '@/common/values/codes'
import type { MonthBill } from './records'

const states: Record<string, string> = { 1: '新建', 2: '待商家确认', 3: '待结算', 4: '已结算', 5: '已作废' }

export const billState = ({ dtStatus }: MonthBill) => states[dtStatus ?? ''] ?? ''

/** The overview tells the dealer only what is on its way to it. */
export const shortBillState = (bill: MonthBill) =>
  ['2', '3', '4'].includes(String(bill.dtStatus)) ? billState(bill) : '未结算'

export const billPayWay = ({ payType }: MonthBill) =>
  ({ 1: '抵扣货款', 2: '现金支付' })[String(payType ?? '') as '1' | '2'] ?? ''

export const payWayChoices = [
  { text: '现金结算', value: '2' },
  { text: '抵扣货款(抵扣采购蓄电池货款)', value: '1' },
]

export const waitsForDealer = (bill: MonthBill | undefined) => sameCode(bill?.dtStatus, 2)
