import type { CreditLineSummary } from '@/common/session/records'
import type { TradeInStyle } from '@/common/tradeIn'

/** The credit line from which a car owner is paid. */
export interface CreditLineChoice {
  /** The factory whose credit it is, and the transfer point. */
  gcId?: string
  gcName?: string
  jzzydId?: string
  jzzydName?: string
  fwsId?: string
  ed1?: number | string
  ed2?: number | string
  ed3?: number | string
  /** The most that one order may cost. */
  dbxe?: number | string
  [field: string]: any
}

/** What the role home hands to the pages of other areas. */
declare module '@/app/globalData' {
  interface GlobalData {
    /** The manager heads a province. */
    isSZ?: boolean
    recycleCZInfo?: CreditLineChoice
    /** The look of the trade-in campaign that was opened last, and the name of its coupon reward. */
    activityInfo?: TradeInStyle
    activityName?: string
    edMap?: CreditLineSummary
    saleDealerId?: string
    outOrderImg?: string
    /** Codes that were scanned into the stock and not saved yet. */
    batteryCodeList?: Record<string, any>[]
    /** The answer clock of the city contest's quiz. */
    myInterval?: ReturnType<typeof setInterval>
  }
}
