import { isSet } from '@/common/values/codes'
import { exact } from '@/common/values/numbers'
import type { CouponCampaigns } from './calls'

/** What the coupon purchase says of the buyer's two campaigns. A remainder is negative once the limit is exceeded. */
export function couponHints({ yd, yjhx }: CouponCampaigns = {}) {
  const counts = yd || {}
  const startStopLeft = exact(counts.pz_qt_count).minus(exact(counts.qt_xd_count)).toNumber()
  const othersLeft = exact(counts.pz_fqt_count).minus(exact(counts.fqt_xd_count)).toNumber()
  const hasCoupons = Boolean(startStopLeft || othersLeft)
  const reward = hasCoupons ? '双重活动奖励哦！' : '该活动奖励'
  return {
    remainders: hasCoupons ? `优店券活动：启停还剩${startStopLeft}只，非启停剩余${othersLeft}只` : '',
    tradeIn: yjhx && isSet(yjhx.id) ? `提示：当前有以旧换新券活动，从以旧换新券活动页面下单，才可享受${reward}` : '',
  }
}
