import type { BatteryGoods } from '@/common/trade/batteryGoods'
import { isSet } from '@/common/values/codes'
import type { EnteredParts, NewPart, OldPart, OrderReply } from '../orders/records'
import { countOf, feeOf, isPrefilled, photoOf, toEntry } from '../orders/rules'
import { isYes } from '../parts/records'

/** Whether a delivered battery was entered by hand, since its code could not be looked up. */
export const isByHand = ({ arrIndex, manualEntry }: NewPart) => (arrIndex ?? '') !== '' || isSet(manualEntry)

/** A delivered battery as the sales backend knows it. */
export const partOf = (goods: BatteryGoods): NewPart => ({
  goodsModel: goods.goods_model,
  goodsSku: goods.goods_sku,
  goodsBrand: goods.goods_brand,
  goodsKvah: goods.goods_kvah,
  goodsModelBrand: goods.goods_model_brand,
  goodsSeries: goods.goods_series,
  goodsStructure: goods.goods_structure,
  goodsUseField: goods.goods_use_field,
  goodsWeight: goods.goods_weight,
  goodsType: goods.fgk_gs_type,
})

/** The rows with which the new-battery page starts. */
export const turnoverStart = (
  { qualityOrderMap: order, deliveryGoodsList: stored }: OrderReply,
  { delivered }: EnteredParts,
) => (delivered ?? (isPrefilled(order) ? stored : [])).map(row => ({ ...toEntry(row), servicerPrice: feeOf(row) }))

/** The rows with which the old-battery page starts. */
export const turnoverOldStart = (
  { qualityOrderMap: order, orderOldGoodsMapList: stored }: OrderReply,
  { old }: EnteredParts,
): OldPart[] => old ?? (isPrefilled(order) ? stored.map(row => ({ ...row, fileId: photoOf(row) })) : [])

/** How many old batteries there are, and how many of them are lost. A lost row stands for several. */
export function oldFigures(rows: OldPart[]) {
  const lost = rows.filter(({ lostStatus }) => isYes(lostStatus))
  return { count: countOf(lost) + rows.length - lost.length, anyLost: lost.length ? '是' : '否', lost: countOf(lost) }
}
