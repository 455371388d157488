import { writeQuery } from '@/app/registry'
import { isLabelAddress } from '@/common/requests/makerAddresses'
import type { UserType } from '@/common/session/records'

/** What a scanned text is to its reader. */
export type ScannedCode =
  | { kind: 'certifiedShop'; userId: string; recordId: string; shopName: string }
  | OrderCode
  | { kind: 'meeting'; amsId: string }
  /** The query of a label's address. */
  | { kind: 'battery'; query: string }
  | { kind: 'unknown' }

export type OrderCode =
  | { kind: 'outOrder'; outId: string }
  | { kind: 'transferOrder'; toId: string }
  | { kind: 'salesOrder'; orderId: string }

/** What decides who may read which code. */
export interface CodeReader {
  userType?: UserType
  /** Battery sales orders are scanned by the wholesale channel "PF" only. */
  saleChannel?: string
  hasPartner?: boolean
}

/** The codes of orders, which the homes of several areas read. */
export function classifyOrder(text: string, { saleChannel }: CodeReader): OrderCode | undefined {
  const [, second = '', third = ''] = text.split('_')
  if (text.includes('hs_outOrder_')) return { kind: 'outOrder', outId: third }
  if (text.includes('hs_transferOrder_')) return { kind: 'transferOrder', toId: third }
  if (saleChannel === 'PF' && text.includes('O_')) return { kind: 'salesOrder', orderId: second }
}

const readsLabels = ({ hasPartner, userType }: CodeReader) => hasPartner || userType === 'FWGCS' || userType === 'YWJL'

/** The first kind that claims a text has it. */
export function classify(text: string, session: CodeReader): ScannedCode {
  const [mark, userId = '', recordId = '', shopName = ''] = text.split('&')
  if (mark === 'rzd') return { kind: 'certifiedShop', userId, recordId, shopName }
  const order = classifyOrder(text, session)
  if (order) return order
  if (text.includes('amsId')) return { kind: 'meeting', amsId: text.split('=')[1] ?? '' }
  if (!readsLabels(session)) return { kind: 'unknown' }
  // A bar code holds the bare code of the battery.
  if (!text.includes('http')) return { kind: 'battery', query: writeQuery({ s: text, p: 'M' }) }
  return isLabelAddress(text) ? { kind: 'battery', query: text.split('?')[1] ?? '' } : { kind: 'unknown' }
}
