import type { Maybe } from '@/common/requests/reply'

/** Yuan, as the backend writes them: "12.50". Pages show them unchanged. */
export type Yuan = Maybe<string | number>

/** What an authorised recycler bought from one of its terminals. */
export interface RecyclerOrder {
  brOrderId: string | number
  brOrderNo?: string
  brStatus?: Maybe<number | string>
  brAddTime?: string | null
  /** Of a completed order, the time of its completion. */
  brLastUpdateTime?: string | null
  /** The total. */
  brPayPrice?: Yuan
  /** What the factory pays on the recycler's behalf. */
  brPayOtherPrice?: Yuan
  brPayMyselfPrice?: Yuan
  brFactoryName?: string | null
  /** 1: the factory pays. Any other value: the recycler does. */
  brPayType?: Maybe<number | string>
  /** Why it was cancelled or refused. */
  brReason?: string | null
  /** The terminal that sold. */
  supplierName?: string
  supplierContactName?: string
  supplierMobile?: string
  /** The recycler that bought. */
  recycleDeptName?: string
  recycleName?: string
  recycleMobile?: string
}

export interface RecyclerOrderLine {
  brgBatteryType?: string
  /** A `RecyclerCalcType`; a line may have none. */
  brgCalcType?: string | null
  brgPrice?: Yuan
  brgCount?: Maybe<string | number>
  brgActualPrice?: Yuan
}

/** The factory's payment, and the terminal's account that receives it. */
export interface RecyclerPayInfo {
  /** Empty until the factory has paid. */
  brpPayTime?: string | null
  /** The voucher's path below the recycling backend's "upload/". */
  brpPayImg?: string | null
  brpBankContactName?: string | null
  brpBankNo?: string | null
  /** Bank and branch, as `joinBank` writes them. */
  brpBankName?: string | null
}

export interface RecyclerOrderDetail {
  order: RecyclerOrder
  goodsList: RecyclerOrderLine[]
  payInfo: RecyclerPayInfo
}

export interface RecyclerCenterInfo {
  /** What factories may yet pay on the unit's behalf. It can be below 0. */
  creditCanUse?: Yuan
}
