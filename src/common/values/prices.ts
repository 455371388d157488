/** How old batteries are priced: by weight, ampere-hours, plates or pieces. */
export type PricingMode = 'ZL' | 'AH' | 'JB' | 'ZS'

/** One published old-battery price of a unit. */
export interface PriceRuleRow {
  /** Empty or 0 on the unified row, the price of every type. */
  gpRuleId?: number | string | null
  /** The battery type, or "全部类型". */
  gpRuleName?: string
  gpSaleRuleCode?: string
  gpPrice?: number | string | null
  /** Whom it is paid to: 1 second-tier dealers, 2 terminals. */
  gpUserType?: number | string
}

const modes: Record<PricingMode, [word: string, unit: string]> = {
  ZL: ['重量', '元/吨'],
  AH: ['安时', '元/安时'],
  JB: ['片极', '元/片'],
  ZS: ['只数', '元/只'],
}

/** No word and no unit for an unknown mode. */
export const modeWord = (mode?: string) => modes[mode as PricingMode]?.[0] ?? ''
export const priceUnit = (mode?: string) => modes[mode as PricingMode]?.[1] ?? ''

/** "8350元/吨", as it is shown and as order lines carry it. */
export const priceText = ({ gpPrice, gpSaleRuleCode }: PriceRuleRow) => `${gpPrice ?? ''}${priceUnit(gpSaleRuleCode)}`
