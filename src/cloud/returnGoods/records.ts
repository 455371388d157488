import { sum } from '@/common/values/numbers'
import { listIn, type Maybe } from '@/common/requests/reply'

/** How an order is called: a key account by its own number. */
export interface NumberedOrder {
  /** The return note. */
  hh_no?: string
  store_channel?: string
  trade_order_no?: string
  order_no?: string
  add_time?: string
}

export const orderNumber = ({ store_channel, trade_order_no, order_no }: NumberedOrder) =>
  (store_channel === 'KA' ? trade_order_no : order_no) ?? ''

/** An order whose batteries the dealer has delivered out of its own stock and gets back. */
export interface ReturnSettlementRow extends NumberedOrder {
  /** The delivery. */
  d_id: string | number
  d_contact_mobile?: string
  goods_num?: Maybe<number | string>
  /** 3 returned. */
  hh_status?: number | string
}

/** A return note: what one unit is to get back. */
export interface ReturnNote {
  d_id?: Maybe<number | string>
  d_company_name?: string
  goodsList?: Maybe<{ goods_name?: string; goods_count?: Maybe<number | string> }[]>
}

export const noteId = ({ d_id }: ReturnNote) => String(d_id ?? '')

export const piecesOf = (...notes: ReturnNote[]) =>
  sum(...notes.flatMap(({ goodsList }) => listIn(goodsList).map(goods => goods.goods_count))).toString()
