import type { BatteryGoods } from '@/common/trade/batteryGoods'
import { sameCode } from '@/common/values/codes'
import { defineHandOver } from '@/common/navigation/handOver'
import type { PictureName } from '@/common/pictures/pictures'
import type { Tone } from '@/common/values/tones'

/** Whether the redeemed amount has been paid: 1 paid, 2 pending, 3 refused. */
export type GrantStatus = 1 | 2 | 3

interface GrantState {
  status: GrantStatus
  /** Heads the tab. */
  label: string
  /** Marks the order's row. */
  text: string
  tone?: Tone
  /** Heads the order's detail. */
  title: string
  sign: PictureName
  /** The sum of these orders in the list's reply. */
  sum: 'noGrantAmount' | 'grantAmount' | 'dontGrantAmount'
}

/** In the order of their tabs. */
export const grantStates: GrantState[] = [
  {
    status: 2,
    label: '待发放Karsto券',
    text: '待发放',
    title: '待发放Karsto券',
    sign: 'campaigns/pending',
    sum: 'noGrantAmount',
  },
  { status: 1, label: '已发放Karsto券', text: '已发放', title: '已发放', sign: 'success', sum: 'grantAmount' },
  {
    status: 3,
    label: '不发放Karsto券',
    text: '不发放',
    tone: 'refused',
    title: '不发放Karsto券',
    sign: 'campaigns/pending',
    sum: 'dontGrantAmount',
  },
]

export const grantStateOf = (order: RedeemedOrder) => grantStates.find(({ status }) => sameCode(status, order.status))

/** A redeemed voucher. */
export interface RedeemedOrder {
  dyGrouponOrderId: string | number
  orderNo: string
  status: number | string
  dyGrouponCode: string
  batteryCode: string
  verificationTime?: string
  verificationAmount?: number | string
  /** The backend's explanation of the state. */
  statusMsg?: string
  grantTime?: string
  carImgId?: string | number
  batteryImgId?: string | number
}

export interface OrderPage {
  list?: RedeemedOrder[]
  totalCount?: number | string
  noGrantAmount?: number | string
  grantAmount?: number | string
  dontGrantAmount?: number | string
}

/** A voucher that can be redeemed. */
export interface GroupBuyVoucher {
  amount?: number | string
  /** The voucher's order, which goes back whole with the redemption. */
  json: { order_id: string | number }
}

export const goodsText = ({ goods_sku, goods_model }: BatteryGoods = {}) =>
  goods_sku && goods_model ? `${goods_sku}/${goods_model}` : ''

/** What a redemption answers. An order found after a lost answer does not tell `haveWarrantyCard`. */
export interface RedemptionResult extends Pick<
  RedeemedOrder,
  'orderNo' | 'dyGrouponCode' | 'verificationAmount' | 'batteryCode' | 'dyGrouponOrderId'
> {
  haveWarrantyCard?: boolean
}

/** The order that the success page shows. */
export const lastRedemption = defineHandOver<RedemptionResult>('successInfo', { kept: true })
