import { isSet } from '@/common/values/codes'
import { exact, type Amount } from '@/common/values/numbers'
import { isWorking, viewOf, type DetailQuery, type Operation, type View } from '../orderDetail/rules'
import type { OutOrderHeader } from '../orders/records'
import { isIn, isPurchaseDelivered, type Viewer } from '../orders/states'
import { paymentSummary } from '../payment/summary'
import type { TransferPointOrderDetail } from '../transferReceipt/records'
import { actualTotals, fiveDecimals, twoDecimals, type Totals } from './goods'

export interface TransferPointOrderQuery extends Pick<DetailQuery, 'outId' | 'ywjl'> {
  /** The seller and the buyer, for the receipt page. */
  creditUserId: string
  recycleFactoryId: string
}

/** Here a manager stands on the receiving side. */
export function transferPointView(
  order: OutOrderHeader,
  ywjl: string | undefined,
  companyId: string,
  userType: string,
): View {
  const view = viewOf(order, { ywjl }, companyId, userType)
  return userType === 'YWJL' ? { ...view, side: 'buyer', scan: true } : view
}

interface Summary {
  text: string
  amount: string
  coupons: string[]
}

const isZero = (value: Amount) => exact(value).eq(0)

const summary = (word: '预计' | '实际', { totalWeight, totalPrice }: Totals, coupons: (string | false)[]): Summary => ({
  text: `共${fiveDecimals(totalWeight)}吨,旧电${word}结算：`,
  amount: `￥${isZero(totalPrice) ? '--' : twoDecimals(totalPrice)}`,
  coupons: coupons.filter(line => line !== false),
})

/** @param expected the totals of the goods rows; while they are not known, nothing is estimated */
export function summaryOf(detail: TransferPointOrderDetail, viewer: Viewer, expected?: Totals): Summary | undefined {
  const { order, cashCoupon } = detail
  if (isIn(order, 'complete')) {
    const actual = actualTotals(detail.goodsListInfo)
    return summary('实际', actual, [
      isSet(cashCoupon.usedWeight) && `电子券实际使用 ${cashCoupon.usedWeight}吨`,
      !isZero(actual.couponWeight) && `电子券实际使用${fiveDecimals(actual.couponWeight)}吨`,
    ])
  }
  if (!expected) return undefined
  const withCoupons = (tonnes: string) =>
    summary('预计', expected, [!isZero(expected.couponWeight) && `电子券预计使用${tonnes}吨`])
  if (isIn(order, 'void', 'refused')) return withCoupons(fiveDecimals(expected.couponWeight))
  if (isIn(order, 'received') && viewer === 'seller') return withCoupons(expected.couponWeight)
  if (isIn(order, 'open') && viewer !== 'manager')
    return summary('预计', expected, [isSet(cashCoupon.occWeight) && `电子券预计使用 ${cashCoupon.occWeight}吨`])
}

/** Unlike on the sale-order detail, a payment record takes no button away. */
export function buttonsOf(order: OutOrderHeader, viewer: Viewer): Operation[] {
  const voidIf = (holds: boolean): Operation[] => (holds ? ['void'] : [])
  if (viewer === 'manager') return voidIf(isIn(order, 'open', 'received'))
  if (viewer === 'buyer') return isIn(order, 'open') ? ['refuse', 'receive'] : voidIf(isIn(order, 'received'))
  if (isIn(order, 'received')) return ['confirm']
  return voidIf(isIn(order, 'refused') || (isIn(order, 'open') && !isPurchaseDelivered(order)))
}

/** How the order's amount was paid; nothing while no credit line had a part in it. */
export function moneyOf(detail: TransferPointOrderDetail, view: View, expected?: Totals) {
  const { order, goodsListInfo } = detail
  const seller = order.outRecycleType
  return paymentSummary(detail, {
    total: expected?.totalPrice,
    // The factory's share is known before the order is complete; against a total of 0 the own share would be negative.
    settled: goodsListInfo.length ? actualTotals(goodsListInfo).totalPrice : expected?.totalPrice,
    showsRepaid: seller === 'HSWD' || (seller === 'SCZX' && !isWorking(order, view)),
  })
}

/** The provider has advanced rewards, and the receipt was made with a check-in and both kinds of photo. */
export const isCheckedIn = (order: OutOrderHeader) =>
  !isZero(order.krqPrice) && isSet(order.xsdjImg) && isSet(order.zfpzImg)
