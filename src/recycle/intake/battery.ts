import type { Check } from '@/common/forms/checks'
import { isTypedAmount } from '../amounts'
import { textOf, type Attribute, type IntakeChoice, type ScannedBatteryRecord } from './records'

/** Both kinds of a code's record in the form's terms. A product record knows no type, plates or damage. */
export function knownBattery(record: ScannedBatteryRecord) {
  const isProduct = Boolean(record.QrCode)
  const either = (product: unknown, stock: unknown) => textOf(isProduct ? product : stock)
  const attributes: Record<Attribute, string> = {
    type: either('', record.goodsType),
    brand: either(record.Brand, record.goodsBrandName),
    model: either(record.InvType, record.goodsModel),
    Ah: either(record.ah, record.goodsAh),
  }
  return {
    code: either(record.QrCode, record.goodsHsNo),
    attributes,
    weight: either(record.weight, record.goodsWeight),
    plates: either('', record.goodsJb),
    damage: either('', record.goodsIsDamage),
    brandId: either('', record.goodsBrandId),
    brandImgId: either('', record.goodsBrandImgId),
  }
}

export const batteryChecks = ({ brand, model, type, Ah }: IntakeChoice, weight: string): Check[] => [
  [!brand, '请选择品牌'],
  [!model, '请选择型号'],
  [!type, '请选择电池类型'],
  [!Ah, '请选择安时数'],
  [!weight, '请输入重量'],
  [!isTypedAmount(weight), '重量格式不正确'],
]
