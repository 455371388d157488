/*
 * Sends an order to one of two pages: the form when opensForm allows it for the current viewer,
 * otherwise the detail page, which also gets the list's mode.
 */
import type { Navigation } from '@/app/page'
import type { RepairListMode, RepairOrder } from '../repairs/records'
import { currentViewer, opensForm } from './rules'

export function openForm({ openPage }: Navigation, { orderNo, orderZdsUserId, orderZdsUserName }: RepairOrder) {
  // A shop's name or its id alone is enough for 'replace'.
  const namesShop = orderZdsUserName || orderZdsUserId
  openPage('/qualityBattery/pages/batteryRepairs', namesShop ? { orderNo, type: 'replace' } : { orderNo })
}

export function openOrder(page: Navigation, order: RepairOrder, mode: RepairListMode) {
  if (opensForm(order, mode, currentViewer())) openForm(page, order)
  else page.openPage('/qualityBattery/pages/orderDetail', { type: mode, orderNo: order.orderNo })
}
