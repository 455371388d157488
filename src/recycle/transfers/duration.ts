import { serverTime } from '@/common/values/dates'
import type { TransferOrderRow } from './records'

/** How long a transport took, or has taken so far: "1天2小时5分钟". */
export function transportTime(order: Omit<TransferOrderRow, 'toId'>, now = Date.now()) {
  const minutes =
    Number(order.toTransportDeliverLength) || (now - serverTime(order.toTransportDeliverStartTime)) / 60_000
  const parts = { 天: minutes / 1440, 小时: (minutes / 60) % 24, 分钟: minutes % 60 }
  const texts = Object.entries(parts).map(([unit, count]) => (count >= 1 ? Math.floor(count) + unit : ''))
  return texts.join('') || '0分钟'
}
