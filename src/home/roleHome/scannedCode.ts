import { writeQuery } from '@/app/registry'
import { isLabelAddress } from '@/common/requests/makerAddresses'
import type { UserType } from '@/common/session/records'
import { classifyOrder, type OrderCode } from '@/sfa/orders/scannedOrder'

/** What a scanned text is to its reader. */
export type ScannedCode =
  | { kind: 'certifiedShop'; userId: string; recordId: string; shopName: string }
  | OrderCode
  | { kind: 'meeting'; meetingId: string }
  /** The query of a label's address. */
  | { kind: 'battery'; query: string }
  | { kind: 'unknown' }

/** What decides who may read which code. */
export interface CodeReader {
  userType?: UserType
  /** Battery sales orders are scanned by the wholesale channel "PF" only. */
  saleChannel?: string
  hasPartner?: boolean
}

const readsLabels = ({ hasPartner, userType }: CodeReader) => hasPartner || userType === 'FWGCS' || userType === 'YWJL'

/** The first kind that claims a text has it. */
export function classify(text: string, session: CodeReader): ScannedCode {
  const [mark, userId = '', recordId = '', shopName = ''] = text.split('&')
  if (mark === 'rzd') return { kind: 'certifiedShop', userId, recordId, shopName }
  const order = classifyOrder(text, session.saleChannel)
  if (order) return order
  if (text.includes('amsId')) return { kind: 'meeting', meetingId: text.split('=')[1] ?? '' }
  if (!readsLabels(session)) return { kind: 'unknown' }
  // A bar code holds the bare code of the battery.
  if (!text.includes('http')) return { kind: 'battery', query: writeQuery({ s: text, p: 'M' }) }
  return isLabelAddress(text) ? { kind: 'battery', query: text.split('?')[1] ?? '' } : { kind: 'unknown' }
}
