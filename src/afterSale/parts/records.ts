type Code = string | number

/** The after-sale backend's codes for yes and no. */
export const yes = '072'
export const no = '074'

/** Small-cycle pages hold the word, stored rows the code. */
export const isYes = (value: unknown) => String(value) === yes || value === '是'

/** A type that a battery may have. */
export interface PartType {
  productType: string
}

/** What the sales backend knows of a battery by its code. */
export interface BatteryGoodsInfo {
  goods_sku?: string
  fgk_gs_type?: string
  goods_model?: string
  goods_brand?: string
  goods_kvah?: Code
  goods_model_brand?: string
  goods_series?: string
  goods_structure?: string
  goods_use_field?: string
  goods_weight?: Code
}

/** File ids of a comma text; an empty text is no photo. */
export const photoIds = (text: unknown) =>
  String(text ?? '')
    .split(',')
    .filter(id => id && id !== '0')
