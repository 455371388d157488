import type { Figure } from '../orders/records'
import type { StockBattery } from '../stock/calls'

type Id = string | number

export interface GoodsType {
  typeId?: Id
  typeName?: string
}

export interface GoodsBrand {
  brandId?: Id
  brandName?: string
  brandImgId?: Id
}

export interface GoodsModel {
  modelId?: Id
  modelName?: string
}

export interface GoodsAh {
  ahName?: Figure
  /** The number of plates that goes with the rating. */
  ahJbs?: Figure
}

/** A battery that the maker's production system has coded. */
interface ProductionCodeRecord {
  QrCode?: string
  Brand?: string
  /** The model. */
  InvType?: string
  ah?: Figure
  /** Kilograms. */
  weight?: Figure
}

/** A battery that is or was in somebody's stock. */
interface KnownStockBattery extends StockBattery {
  goodsType?: string
  goodsBrandId?: Id
  goodsIsDamage?: Id
}

/** What is known of a battery code: a product record, which has `QrCode`, or a stock battery. */
export type ScannedBatteryRecord = ProductionCodeRecord & KnownStockBattery

/** What is not chosen yet is empty. */
export const noChoice = {
  type: '',
  typeId: '',
  brand: '',
  brandId: '',
  brandImgId: '',
  model: '',
  modelId: '',
  Ah: '',
  /** The plates: the Ah picker proposes them, the user may type others. */
  goodsJb: '',
}

/** What an intake form shares with its pickers. */
export type IntakeChoice = typeof noChoice

export type Attribute = 'type' | 'brand' | 'model' | 'Ah'

/** One row of the rule for the consumer's data. */
export interface ConsumerRule {
  messageName?: string
  /** 0 hidden, 1 optional, 2 required. */
  messageStusta?: Id
}

export const textOf = (value: unknown) => String(value ?? '')
