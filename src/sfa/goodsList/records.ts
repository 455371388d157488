import { orderFile } from '@/common/requests/backend'
import { isSet, splitCodes } from '@/common/values/codes'

type Text = string | number

/** A goods of the sales backend's catalogue. */
export interface SfaGoodsRecord {
  goodsSku: Text
  goodsName?: string
  goodsBrand?: string
  goodsModel?: string
  goodsSpecs?: string
  /** Its place in the category tree. */
  cIdPath?: string
  /** File ids on the order server, joined by ","; "0" is none. */
  imgId?: Text

  // Of a battery
  goodsKg?: Text
  goodsVolume?: string
  goodsKvah?: Text
  goodsAh?: Text

  // Of an auto part
  goodsUnit?: string
  saleUnit?: string
  auxiliaryUnit?: string
}

export const factLabels = {
  goodsName: '名称',
  goodsSku: '编码',
  goodsBrand: '品牌',
  goodsSpecs: '规格',
  goodsModel: '型号',
  goodsKg: '单重(KG)',
  goodsVolume: '长*宽*高(mm)',
  goodsKvah: 'KVAH',
  goodsAh: '额定安时数',
  goodsUnit: '最小单位',
  saleUnit: '销售单位',
  auxiliaryUnit: '单位关系',
}
export type Fact = keyof typeof factLabels

const isBattery = ({ cIdPath }: SfaGoodsRecord) => String(cIdPath).includes('0|10000')

const batteryFacts: Fact[] = ['goodsModel', 'goodsKg', 'goodsVolume', 'goodsKvah', 'goodsAh']
const partFacts: Fact[] = ['goodsUnit', 'saleUnit', 'auxiliaryUnit']

export const picturesOf = ({ imgId }: SfaGoodsRecord) => splitCodes(imgId).filter(isSet).map(orderFile)

/** The rows of the full detail. Where there are pictures, the name stands below them instead. */
export function factsOf(goods: SfaGoodsRecord): Fact[] {
  const name: Fact[] = picturesOf(goods).length ? [] : ['goodsName']
  return [...name, 'goodsSku', 'goodsBrand', 'goodsSpecs', ...(isBattery(goods) ? batteryFacts : partFacts)]
}
