import { callSales } from '../requests/backend'
import { sameCode } from '../values/codes'
import { dataOf } from '../requests/reply'

/** What the sales backend knows of a battery by its code. */
export interface BatteryGoods {
  goods_sku?: string
  fgk_gs_type?: string
  goods_model?: string
  goods_brand?: string
  goods_kvah?: string | number
  goods_model_brand?: string
  goods_series?: string
  goods_structure?: string
  goods_use_field?: string
  goods_weight?: string | number
  ckCustomer?: string
  ckTime?: string
  scZBK?: string
}

/** Nothing when no product belongs to the code. */
export async function readBatteryGoods(barcode: string) {
  const reply = await callSales<BatteryGoods>('repairOrder/getGoodsInfoByBarcode', { barcode }, 'GET')
  return dataOf(reply, sameCode(reply.status, 200) ? -1 : undefined)
}
