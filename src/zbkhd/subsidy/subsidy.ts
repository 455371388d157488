import type { PagePath } from '@/app/registry'
import type { QueryValues } from '@/app/stack'
import { sameCode } from '@/common/values/codes'
import type { Maybe } from '@/common/requests/reply'

// The campaign pays a shop cash for old batteries. Each order uses up some of the shop's warranty cards.

export type Figure = Maybe<string | number>

/** A shop's cards: used, held by open orders, and left for the campaign. */
export interface ShopFigures {
  yxh?: Figure
  xhz?: Figure
  ksy?: Figure
}

/** A provider's old batteries: taken in, passed on, and on their way out. */
export interface ProviderFigures {
  yrk?: Figure
  yck?: Figure
  ckz?: Figure
}

/** Cards issued, and for each kind of party the cards written off and how many take part. */
export interface ManagerFigures {
  zbk_num?: Figure
  zds_zbk_num?: Figure
  zds_num?: Figure
  fws_zbk_num?: Figure
  fws_num?: Figure
  jzzyd_zbk_num?: Figure
  jzzyd_num?: Figure
}

export interface CityFigures extends ManagerFigures {
  cityName?: string
  cityId?: Figure
}

/** The city's figures of one provider. */
export interface CityProvider extends Omit<ManagerFigures, 'fws_num' | 'jzzyd_zbk_num' | 'jzzyd_num'> {
  out_recycle_network_name?: string
}

/** An old-battery order between a shop and its provider. */
export interface SubsidyOrder {
  orderId?: string
  out_no?: string
  out_last_update_time?: string | null
  out_status?: Figure
  xh_num?: Figure
  out_recycle_network_name?: string
  /** The kind of the receiving unit. */
  recycle_type?: string
}

export interface ProviderOrder extends ProviderFigures {
  out_id?: string
  out_no?: string
  out_last_update_time?: string | null
}

/** An order by which a provider passes batteries on. */
interface OnwardOrder {
  orderId?: string
  no?: string
  last_update_time?: string | null
  out_status?: Figure
  xh_num?: Figure
  recycle_name?: string
  /** "JZZYD" a transfer point, "GC" a factory. */
  recycle_type?: string
}

export interface Trail {
  yrkMap?: Maybe<SubsidyOrder>
  yckMap?: Maybe<OnwardOrder[]>
  ckzMap?: Maybe<OnwardOrder[]>
}

/** The day of a backend's time. */
export const dayOf = (time: string | null | undefined) => time?.slice(0, 11) ?? ''

const orderStates: Record<string, string> = { 10: '待入库', 15: '待确认', 30: '已完成', 40: '已完成' }
const transferStates: Record<string, string> = { 10: '待入库', 15: '待确认', 30: '待入库', 40: '已完成' }

export const orderState = ({ out_status }: SubsidyOrder) => orderStates[String(out_status)] ?? ''

export function onwardState({ recycle_type, out_status }: OnwardOrder) {
  if (recycle_type === 'GC') return transferStates[String(out_status)] ?? ''
  return sameCode(out_status, 30) ? '已完成' : '待入库'
}

type Target = [page: PagePath, query: QueryValues]

const saleDetail = '/recycle/pages/batterySale/saleOrderDetail'
const transferPointDetail = '/recycle/pages/JZZYDSale/orderDet'

/** The seller's view. What waits for its confirmation is not confirmed from here. */
export const shopOrderPage = ({ orderId: outId, out_status }: SubsidyOrder): Target => [
  saleDetail,
  sameCode(out_status, 15) ? { outId, nochange: 1 } : { outId },
]

export const incomingPage = ({ orderId: outId, recycle_type }: SubsidyOrder): Target =>
  recycle_type === 'JZZYD' ? [transferPointDetail, { outId }] : [saleDetail, { orderType: 'rk', scan: 1, outId }]

export function onwardPage({ orderId, recycle_type }: OnwardOrder): Target {
  if (recycle_type === 'JZZYD') return [transferPointDetail, { outId: orderId }]
  if (recycle_type === 'GC') return ['/recycle/pages/transAcc/transAccDet', { toId: orderId }]
  return [saleDetail, { orderType: 'rk', outId: orderId }]
}
