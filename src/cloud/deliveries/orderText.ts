import { exact } from '@/common/values/numbers'
import type { FullJob } from '@/cloud/jobs/records'
import { jobAddress } from '@/cloud/jobs/texts'

const platforms: Record<string, string> = {
  JD: '京东',
  TB: '天猫',
  SN: '苏宁',
  OTHER: 'Karsto电商',
  SELF: 'Karsto电商',
}

export const platformName = (code = '') => platforms[code] ?? ''

export const orderNumber = ({ orderInfo }: FullJob) =>
  (orderInfo?.storeChannel === 'KA' ? orderInfo.orderOutId : orderInfo?.orderNo) ?? ''

type Goods = NonNullable<FullJob['orderGoodsList']>[number]

/** How many pieces are left to deliver once refunds are taken off. */
export const piecesOf = (goods: Goods) =>
  exact(goods.orderNeedSendSumCount).minus(exact(goods.refundedGoodsNum)).toNumber()

/** An order as text, for pasting into a chat. */
export function orderText(job: FullJob) {
  const { orderInfo = {}, orderDeliveryInfo = {}, orderGoodsList = [] } = job
  const platform = platformName(orderInfo.orderPlatform)
  return [
    ['订单编号', orderNumber(job)],
    ...(platform ? [['平台名称', platform]] : []),
    ...orderGoodsList.flatMap(goods => [
      ['蓄电池名称', goods.goodsName],
      ['蓄电池型号', goods.gsSkuInfo],
      ['数量', piecesOf(goods)],
    ]),
    ['收货人', orderDeliveryInfo.receiverName],
    ['收货人电话', orderDeliveryInfo.receiverMobile],
    ['收货地址', jobAddress(job)],
    ['买家留言', orderInfo.orderRemark],
    ['卖家备注', orderInfo.storeRemark],
  ]
    .map(([name, value]) => `${name}:${value ?? ''}`)
    .join('\n')
}
