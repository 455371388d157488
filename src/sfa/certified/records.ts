type Figure = string | number | null

/** The shops that a provider certified in one year. */
export interface CertifiedShopYearFigures {
  rzNum?: Figure
  /** Signed for the month and for the year. */
  monthQYnum?: Figure
  yearQYnum?: Figure
  /** Shops that sell enough this month. */
  dbNum?: Figure
  monthPSnum?: Figure
  yearPSnum?: Figure
  monthZBKnum?: Figure
  yearZBKnum?: Figure
  /** Last month's reward or penalty in points. */
  jfJL?: Figure
}

/** A provider's or a manager's shops: all of them, the electricians' and the certified ones. */
export interface ElectricianShopFigures {
  /** Yesterday's. */
  nowZdsNum?: Figure
  nowDgdZdsNum?: Figure
  dgdZdsZbkLastNum?: Figure
  /** All of them. */
  zdsNum?: Figure
  dgdZdsNum?: Figure
  /** This month's. */
  newDgdZds?: Figure
  newDgdHYZds?: Figure
  newDgdZdsZbkNum?: Figure
  jfJL?: Figure
  rzd2024?: CertifiedShopYearFigures | null
  rzd2023?: CertifiedShopYearFigures | null
  /** Certified shops that sell too little this month, and the warranty cards that they lack. */
  fwsYg?: { zds?: Figure; zbkNum?: Figure } | null
}

/** Deliveries and warranty cards of lithium batteries, by month and year. */
interface LithiumCounts {
  ldMonthPSnum?: Figure
  ldYearPSnum?: Figure
  ldMonthZDKnum?: Figure
  ldYearZDKnum?: Figure
}

export interface LithiumShopFigures extends LithiumCounts {
  ldZDSnum?: Figure
  ldYearQYnum?: Figure
}

interface LithiumRewardMonth {
  /** "YYYY-MM" */
  monthData: string
  ldCount?: Figure
}

/** A certified shop's own figures. */
export interface CertifiedShopOwnFigures extends LithiumCounts {
  auth_audit_time?: string
  warranty_auth_type_name?: string
  yearQYnum?: Figure
  monthPSnum?: Figure
  yearPSnum?: Figure
  monthZBKnum?: Figure
  yearZBKnum?: Figure
  /** 1: it sells enough. */
  xs_status?: Figure
  /** Warranty cards that it lacks. */
  qsZBKnum?: Figure
  ld_auth_audit_time?: string
  ldYearQYnum?: Figure
  ldAmountList?: LithiumRewardMonth[] | null
}

/** A rewarded battery: its model, and the how-manieth sale it was. */
export interface LithiumRewardItem {
  goods_sku?: string
  px?: Figure
}

/** A certified shop in a provider's list. */
export interface CertifiedShopRow {
  user_record_name?: string
  auth_audit_time?: string
  warranty_auth_type_name?: string
  yearQYnum?: Figure
  monthZBKnum?: Figure
  yearZBKnum?: Figure
  /** Of the products that are signed under the brand Brenlo. */
  monthZBKBLnum?: Figure
  yearZBKBLnum?: Figure
  /** Gift packs for drivers. */
  monthCarnum?: Figure
  yearCarnum?: Figure
}

export interface LithiumShopRow extends LithiumCounts {
  userId: string | number
  userRecordName?: string
  sginStartTime?: string
  yearSignCount?: Figure
  /** This month's reward; 0 for none. */
  ldMonthAmount?: Figure
}

/** A provider in a manager's list. */
export interface ManagerProviderRow {
  p_user_id: string | number
  user_record_name?: string
  warranty_auth_type_name?: string
  auth_audit_time?: string
  rzdNum?: Figure
  monthZBKnum?: Figure
  yearZBKnum?: Figure
  dbNum?: Figure
}
