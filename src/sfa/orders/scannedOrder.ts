export type OrderCode =
  | { kind: 'outOrder'; outId: string }
  | { kind: 'transferOrder'; toId: string }
  | { kind: 'salesOrder'; orderId: string }

/**
 * The codes of orders, which the homes of several areas read.
 *
 * @param saleChannel battery sales orders are scanned by the wholesale channel "PF" only
 */
export function classifyOrder(text: string, saleChannel?: string): OrderCode | undefined {
  const [, second = '', third = ''] = text.split('_')
  if (text.includes('hs_outOrder_')) return { kind: 'outOrder', outId: third }
  if (text.includes('hs_transferOrder_')) return { kind: 'transferOrder', toId: third }
  if (saleChannel === 'PF' && text.includes('O_')) return { kind: 'salesOrder', orderId: second }
}
