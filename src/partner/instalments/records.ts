import { settings } from '@/app/settings'
import { sameCode } from '@/common/values/codes'
import { isKnown } from '@/common/values/figures'
import type { Tone } from '@/common/values/tones'
import { needed } from '@/common/requests/failure'
import { neededUserId, sessionUser } from '@/common/session/current'
import type { InstalmentCheck, WarrantyCard } from '@/home/warranty/records'

type Code = string | number

/** The id of the order that a battery has been sold with. */
export const orderIn = ({ order }: InstalmentCheck) => (order || {}).orderId

/** How far the sign-up is: see `applyStates`. */
type InstalmentApplyStatus = 1 | 2 | 3 | 4

/** Who gets the money of the instalment sales: the user, or the provider that has authorised the user's shop. */
export interface InstalmentMerchant {
  applyStatus?: InstalmentApplyStatus | string
  userId?: string
  userName?: string
  userRecordNo?: string
  /** At the credit service. */
  btRecordNo?: string
  btUserId?: string
  /** The authorised shop itself. */
  bsqUserId?: string
  ckUserRecordName?: string
  ckUserRecordNo?: string
}

export const isApproved = (merchant?: InstalmentMerchant) => sameCode(merchant?.applyStatus, 4)

const applyStates: Record<string, [state: string, button: string]> = {
  1: ['未申请', '申请开通'],
  2: ['审核中', '审核中'],
  3: ['审核不通过', '审核不通过'],
  4: ['审核通过', '去使用'],
}

export function applyTexts({ applyStatus }: InstalmentMerchant) {
  const [state, button] = applyStates[String(applyStatus)] ?? []
  return { state, button }
}

/** The user's shop sells on its provider's account. */
export const isAuthorised = (merchant?: InstalmentMerchant): merchant is InstalmentMerchant =>
  sessionUser()?.userType === 'ZDS' && Boolean(merchant?.bsqUserId)

/** On whose account a battery is sold, and for an authorised shop which shop it leaves. */
export const accountOf = (merchant?: InstalmentMerchant): { userId: string; ckUserId?: string } =>
  isAuthorised(merchant)
    ? { userId: needed(merchant.userId, '未查询到白条结算商家'), ckUserId: merchant.bsqUserId }
    : { userId: neededUserId() }

/** Without both settings there is nowhere to sign up. */
export const canSignUp = () => Boolean(settings.instalmentSignUpUrl && settings.instalmentInvitation)

/** Where a merchant signs up, outside the app. */
export const signUpAddress = (userRecordNo: string) =>
  `${settings.instalmentSignUpUrl}?invitationCode=${settings.instalmentInvitation}&storeNo=KRGF${userRecordNo}`

export const terms = [3, 6, 12] as const
export type Term = (typeof terms)[number]

/** Who bears the interest: 1 the car owner, 2 the merchant, 3 the maker, though not for 12 instalments. */
type InstalmentSubsidyType = 1 | 2 | 3

/** By the number of instalments: the price, what the merchant gets, the interest, and the rate with and without discount. */
const termFields = {
  3: ['threeAmount', 'threeDeliveryAmount', 'threeInterest', 'threeRate', 'threeRateDiscount'],
  6: ['sixAmount', 'sixDeliveryAmount', 'sixInterest', 'sixRate', 'sixRateDiscount'],
  12: ['twelveAmount', 'twelveDeliveryAmount', 'twelveInterest', 'twelveRate', 'twelveRateDiscount'],
} as const

/** The prices of one kind of battery. */
export interface InstalmentRates extends Partial<Record<(typeof termFields)[Term][number], Code | null>> {
  /** Without interest. */
  skuPrice?: Code
  type?: InstalmentSubsidyType | string
  remark?: string
  activityCode?: string
}

export function termValues(rates: InstalmentRates, term: Term) {
  const [price, received, interest, rate, discount] = termFields[term].map(field => rates[field] ?? '')
  const isDiscounted = isKnown(rate) && isKnown(discount)
  return {
    price,
    received,
    interest,
    /** What the merchant pays. */
    rate: isDiscounted ? discount : rate,
    /** What it would pay without its discount. */
    fullRate: isDiscounted ? rate : '',
  }
}

export const isMakerPaying = ({ type }: InstalmentRates, term: Term) => sameCode(type, 3) && term !== 12

/** What the car owner is asked for. */
export const amountOf = (rates: InstalmentRates, term: Term) =>
  (isMakerPaying(rates, term) ? rates.skuPrice : termValues(rates, term).price) ?? ''

/** A new order as the backend takes it. */
export function orderFields(card: WarrantyCard, merchant: InstalmentMerchant, rates: InstalmentRates, term: Term) {
  const { received, interest, rate } = termValues(rates, term)
  return {
    goodsBarCode: card.batteryBatchNumber,
    ...accountOf(merchant),
    operateUser: neededUserId(),
    sku: card.fgk_goods_sku,
    storeNo: merchant.btRecordNo,
    btUserId: merchant.btUserId,
    amount: amountOf(rates, term),
    periodizationCount: term,
    goodsName: card.fgk_goods_name,
    goodsBrand: card.fgk_gs_brand,
    goodsPrice: rates.skuPrice,
    goodsSeries: card.batterySeries,
    goodsProductType: card.batteryModel,
    remark: rates.remark,
    subsidyType: rates.type,
    interestAmount: interest,
    businessAmount: received,
    interestRate: rate,
    activityCode: rates.activityCode,
    orderIp: settings.instalmentOrderIp,
  }
}

/** See `stateOf`; 1 has no text. */
type InstalmentOrderStatus = '0' | '1' | '2' | '3' | '4' | '5' | '6' | (string & {})

/** A battery that is sold in instalments. */
export interface InstalmentOrder {
  orderId?: Code
  orderNo?: string
  orderStatus?: InstalmentOrderStatus | number
  goodsBarCode?: string
  sku?: string
  goodsName?: string
  /** The merchant that gets the money. */
  userId?: string
  userRecordName?: string
  userRecordNo?: string
  /** The shop that the battery leaves. */
  ckUserRecordName?: string
  ckUserRecordNo?: string
  orderAmount?: Code
  payAmount?: Code
  periodizationCount?: Code
  interestRate?: Code
  businessAmount?: Code
  /** 2: the maker bears the interest. */
  isSubsidy?: Code
  orderTime?: string
  /** The car owner has half an hour from here. */
  createTime?: string
  payTime?: string
  /** What the car owner scans; only a new order has it. */
  payUrl?: string
}

const orderStates: Record<string, { state: string; tone?: Tone }> = {
  0: { state: '待支付' },
  2: { state: '已取消' },
  // The car owner has paid; the rest is between the maker and the credit service.
  3: { state: '待贴息', tone: 'done' },
  4: { state: '已完成' },
  5: { state: '退款中' },
  6: { state: '已退款', tone: 'closed' },
}

export const stateOf = ({ orderStatus }: InstalmentOrder) => orderStates[String(orderStatus)]
export const isUnpaid = (order?: InstalmentOrder) => sameCode(order?.orderStatus, 0)
export const isPaid = (order?: InstalmentOrder) => sameCode(order?.orderStatus, 3) || sameCode(order?.orderStatus, 4)

/** A shop with its number behind the name, as far as they are known. */
export const shopText = (name?: string | null, number?: string | null) => `${name ?? ''}${number ? `(${number})` : ''}`

/** A shop of a provider, which may sell on the provider's account or not. */
export interface ProviderShopRow {
  /** The authorisation. */
  id?: Code
  user_id?: string
  user_record_name?: string
  user_contact_name?: string
  user_contact_phone?: string
  user_address?: string
}
