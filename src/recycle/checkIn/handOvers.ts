import { defineHandOver } from '@/common/navigation/handOver'
import type { OutOrderDetail, OutOrderReceipt } from '../orders/records'

// What the order's detail hands to the check-in page. Both outlive a reload: that page opens the camera.

/** The receipt as it passed the detail's checks, without photos and place. */
export const receiptToSend = defineHandOver<OutOrderReceipt>('rkInfo', { kept: true })

/** The order that is received; its `krqPrice` holds the reward. */
export const orderToReceive = defineHandOver<OutOrderDetail>('rkOrderInfo', { kept: true })
