import type { BarAction } from '@/components/bars/ActionBar.vue'
import type { TransferOrderRow } from './records'
import { isTransferIn, type TransferRole } from './states'

export type TransferOperation = 'detail' | 'void' | 'start' | 'finish' | 'code' | 'scan' | 'store'

export const operationButtons: Record<TransferOperation, Omit<BarAction, 'run'>> = {
  detail: { text: '查看详情', look: 'plain' },
  void: { text: '作废', look: 'grey' },
  start: { text: '开始运输' },
  finish: { text: '完成运输' },
  code: { text: '二维码', look: 'plain' },
  scan: { text: '扫码入库', look: 'plain' },
  store: { text: '确认入库' },
}

/** The buttons that a role has for an order. */
export function transferOperations(role: TransferRole, order: Pick<TransferOrderRow, 'toStatsu'>): TransferOperation[] {
  const isDelivered = isTransferIn(order, 'toStore')
  if (role === 'shipper') return [isDelivered ? 'void' : 'detail']
  if (role === 'factory') return isDelivered ? ['scan', 'store'] : []
  if (role !== 'driver') return []
  if (isTransferIn(order, 'toShip')) return ['start', 'code']
  if (isTransferIn(order, 'inTransit')) return ['finish', 'code']
  return isDelivered ? ['code'] : []
}

export const voidQuestion = ({ toNo }: TransferOrderRow) => ({ title: toNo, text: '确定将该转运单作废？' })
