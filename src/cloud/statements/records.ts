import type { Amount } from '@/common/values/numbers'
import type { Maybe } from '@/common/requests/reply'

/** A statement of returned goods. */
export interface StatementRow {
  id: string | number
  import_name?: string
}

/** Money that was set off against the dealer's purchases. */
export interface OffsetBillRow {
  title?: string
  sumMoney?: Amount
  createDate?: string
  /** 1 what was set off, anything else how it was examined. */
  type?: Maybe<number | string>
  ncDealerCode?: string
  dedId?: string | number
  /** The bill's cycle. */
  dedTime?: string
}

/** Deliveries that are done and not settled. */
export interface UnsettledTotals {
  orderTotalCount?: Maybe<number | string>
  /** Their batteries. */
  skuCount?: Maybe<number | string>
}

export interface DeliveryBill {
  dedId: string | number
  dedTime?: string
  dedOrderNum?: Maybe<number | string>
}
