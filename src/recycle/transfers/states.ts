import { sameCode } from '@/common/values/codes'
import type { Figure } from '../orders/records'
import type { TransferOrderRecord, TransferOrderRow } from './records'

export const transferStatus = { toShip: 10, inTransit: 20, toStore: 30, done: 40, void: 50 } as const

export type TransferState = keyof typeof transferStatus

export const isTransferIn = (order: Pick<TransferOrderRow, 'toStatsu'>, ...states: TransferState[]) =>
  states.some(state => sameCode(order.toStatsu, transferStatus[state]))

/** What an account does in the list of transfers. */
export type TransferRole = 'shipper' | 'driver' | 'factory' | 'viewer'

const roles: Record<string, TransferRole> = { SCZX: 'shipper', JZZYD: 'shipper', SCZX_SJ: 'driver', HSGC: 'factory' }

export const transferRole = (platform: string) => roles[platform] ?? 'viewer'

/** How a user stands to one order. Who only looks at it does so from the shipper's side. */
export type TransferOrderSide = 'driver' | 'receiver' | 'shipper'

export function sideOf(order: TransferOrderRecord, platform: string, companyId: string): TransferOrderSide {
  if (transferRole(platform) === 'driver') return 'driver'
  return sameCode(order.toFactoryId, companyId) ? 'receiver' : 'shipper'
}

/** The list, a factory's list, the detail by side, and both for a manager. */
export type TransferViewer = 'list' | 'factoryList' | TransferOrderSide | 'manager'

const stateTexts: Record<string, [usual: string, other?: Partial<Record<TransferViewer, string>>]> = {
  10: ['待运输', { manager: '待入库' }],
  20: ['运输中', { manager: '待入库', receiver: '待入库', driver: '' }],
  30: ['待入库'],
  40: ['已完成', { factoryList: '已入库' }],
  50: ['已作废'],
}

export function transferStateText(state: Figure | undefined, viewer: TransferViewer) {
  const [usual, other] = stateTexts[String(state)] ?? ['']
  return other?.[viewer] ?? usual
}
