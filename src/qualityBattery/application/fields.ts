import type { SessionUser } from '@/common/session/records'
import type { PickedShop } from '@/home/shops/pickedShop'
import { listIn } from '@/common/requests/reply'
import { salesText } from '@/sfa/customers/texts'
import { linesField } from '../repairs/calls'
import type { RepairOrder, RepairOrderLine } from '../repairs/records'
import { saySame } from './lines'

/** The shop that a provider reports for. */
interface ReportedShop extends PickedShop {
  /** Of its address; only an order knows it. */
  areaId?: string
}

export interface Tester {
  userId?: string | number
  userRecordName?: string
}

/** What the form holds. */
export interface Application {
  /** Empty until the order exists. */
  orderNo: string
  shop: ReportedShop
  orderType: string
  /** The address and the area belong together. */
  address: string
  areaId: string
  remark: string
  lines: RepairOrderLine[]
}

export const newApplication = (orderNo = ''): Application => ({
  orderNo,
  shop: {},
  orderType: '1',
  address: '',
  areaId: '',
  remark: '',
  lines: [],
})

/** An order as its creator left it. It knows its shop by one id alone. */
export function applicationOf(order: RepairOrder): Application {
  const address = salesText(order.orderAddress)
  const areaId = salesText(order.orderAreaId)
  return {
    orderNo: order.orderNo,
    shop: {
      user_id: salesText(order.orderZdsUserId),
      user_record_name: salesText(order.orderZdsUserName),
      user_address: address,
      areaId,
    },
    orderType: String(order.orderType || 1),
    address,
    areaId,
    remark: salesText(order.orderCreateRemark),
    lines: listIn(order.goodsList),
  }
}

interface Reporter {
  user: Pick<SessionUser, 'userId'> & Partial<Pick<SessionUser, 'userType' | 'realName'>>
  /** The form names a shop. */
  onBehalf: boolean
  /** Who tests a shop's batteries; a provider tests what it reports. */
  tester?: Tester
}

/** What is sent. */
export function applicationFields(entered: Application, { user, onBehalf, tester }: Reporter) {
  const { userId, userType, realName = '' } = user
  const { shop } = entered
  const isShop = userType === 'ZDS'
  const provider = isShop ? tester : { userId, userRecordName: realName }
  const shopName = (onBehalf && shop.user_record_name) || (isShop ? realName : '')
  return {
    orderNo: entered.orderNo,
    orderCreateUserId: userId,
    orderCreateUserName: realName,
    orderCreateUserType: userType,
    orderZdsUserId: isShop ? userId : onBehalf ? (shop.user_id ?? '') : '',
    orderZdsUserName: shopName,
    orderCheckSupplierId: provider?.userId ?? '',
    orderCheckSupplierName: provider?.userRecordName ?? '',
    orderType: entered.orderType,
    orderAddress: entered.address,
    orderCreateRemark: entered.remark,
    orderGoodsJson: linesField(entered.lines),
    orderAreaId: entered.areaId,
  }
}

/** Whether an order says what the form does. */
export function isSaved(order: RepairOrder, entered: Application) {
  const stored = applicationOf(order)
  const texts = ['orderType', 'address', 'remark'] as const
  // A shop's own new order has none in the form.
  const sameShop = !entered.shop.user_id || String(entered.shop.user_id) === stored.shop.user_id
  return sameShop && texts.every(name => stored[name] === entered[name]) && saySame(stored.lines, entered.lines)
}
