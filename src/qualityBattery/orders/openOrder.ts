import type { Navigation } from '@/app/page'
import { zdsInfo } from '@/home/shops/pickedShop'
import type { RepairListMode, RepairOrder } from '../repairs/records'
import { currentViewer, opensForm } from './rules'

/** The form asks for the order's shop by the id that the order knows. */
export function openForm({ openPage }: Navigation, order: RepairOrder) {
  const { orderNo, orderZdsUserId, orderZdsUserName, orderAddress } = order
  zdsInfo.set({
    user_record_name: orderZdsUserName,
    user_address: orderAddress,
    sfa_user_id: orderZdsUserId == null ? '' : String(orderZdsUserId),
  })
  const namesShop = orderZdsUserName || orderZdsUserId
  openPage('/qualityBattery/pages/batteryRepairs', namesShop ? { orderNo, type: 'replace' } : { orderNo })
}

export function openOrder(page: Navigation, order: RepairOrder, mode: RepairListMode) {
  if (opensForm(order, mode, currentViewer())) openForm(page, order)
  else page.openPage('/qualityBattery/pages/orderDetail', { type: mode, orderNo: order.orderNo })
}
