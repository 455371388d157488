/*
 * Keeps the price list as compact rows, expands them once at load into full records, and finds
 * goods by SKU or by battery code. Four SKUs are taken from the delivered goods, so both lists use
 * the same strings for them. Order lines store just the SKU; names, specs and the full record are
 * worked out from allGoods when a reply needs them.
 */
import { goods as delivered, labelled } from '../cloud/goods'
import { dealers } from './dealers'

export interface Goods {
  sku: string
  name: string
  /**
   * Cut from the leading Latin letters of the name, so 'ZV免维护蓄电池 6-QW-60' gives 'ZV'. A name
   * without them would throw while the module loads.
   */
  brand: string
  series: string
  model: string
  category: 'battery' | 'refrigerant' | 'lube' | 'mro'
  /** Yuan; 0 is no price. */
  retail: number
  /**
   * Unit price in a rep's order, while cart orders take the offer's price. It is 0 for the truck
   * battery and v7new.
   */
  price: number
  /** Rated ampere-hours of a battery. */
  ah?: number
  /** Sold in campaigns only. */
  unlisted?: true
  cashReward?: true
  /** Who delivers it in place of the buyer's own supplier. */
  supplierId?: string
  /** Pictures on the order server, joined by ",". */
  imgId?: string
}

export const skus = {
  agm60: delivered.agm60.sku,
  agm80: delivered.agm80.sku,
  efb: delivered.efb.sku,
  set: delivered.set.sku,
  plain60: 'KS-6QW60',
  zv60: 'ZV-6QW60',
  truck: 'ZV-6QW200',
  v7small: 'KS-V7-45',
  v7large: 'KS-V7-70',
  v7new: 'KS-V7-100',
  lithium: 'KS-LI-24V230',
  marine: 'KS-6CQ195',
  left: '55D23/L',
  right: '55D23/R',
  low: 'L2-400/H',
  coolant: 'LQ-35-4L',
  oil: 'JY-5W30-4L',
  gearOil: 'BS-ATF6-1L',
}

/**
 * The last element is spread over the finished record, so it can replace the default category
 * 'battery', as the coolant and oil rows do.
 */
type Row = [sku: string, name: string, series: string, model: string, retail: number, price: number, Partial<Goods>]

const rows: Row[] = [
  [skus.agm60, 'Karsto启停蓄电池 AGM60-L2', '启停', 'AGM60-L2', 980, 620, { ah: 60, cashReward: true }],
  [
    skus.agm80,
    'Karsto启停蓄电池 AGM80-L4',
    '启停',
    'AGM80-L4',
    1380,
    868.5,
    { ah: 80, cashReward: true, imgId: '9141,9142' },
  ],
  [skus.efb, 'Orvel免维护蓄电池 55D23L', '免维护', '55D23L', 560, 335, { ah: 65 }],
  [skus.set, delivered.set.goodsName, '启停', 'AGM95-L5', 1880, 1199.9, { ah: 95 }],
  [skus.plain60, 'Karsto免维护蓄电池 6-QW-60', '免维护', '6-QW-60', 480, 298, { ah: 60 }],
  [skus.zv60, 'ZV免维护蓄电池 6-QW-60', '免维护', '6-QW-60', 420, 256, { ah: 60 }],
  [skus.truck, 'ZV商用车蓄电池 6-QW-200', '商用车', '6-QW-200', 0, 0, { ah: 200 }],
  [skus.v7small, 'Karsto V7蓄电池 6-QW-45', 'V7', '6-QW-45', 399, 239.9, { ah: 45 }],
  [skus.v7large, 'Karsto V7蓄电池 6-QW-70', 'V7', '6-QW-70', 599, 368, { ah: 70 }],
  [skus.v7new, 'Karsto V7蓄电池 6-QW-100', 'V7', '6-QW-100', 799, 0, { ah: 100 }],
  [
    skus.lithium,
    'Karsto驻车锂电池 24V230Ah',
    '锂电',
    '24V230',
    6980,
    4860,
    { ah: 230, cashReward: true, supplierId: dealers.lithiumWholesaler },
  ],
  [skus.marine, 'Karsto船用蓄电池 6-CQ-195', '船用', '6-CQ-195', 1560, 1080, { ah: 195, unlisted: true }],
  [skus.left, 'Karsto金标蓄电池 55D23L', '金标', '55D23/L', 620, 398, { ah: 60, unlisted: true }],
  [skus.right, 'Karsto金标蓄电池 55D23R', '金标', '55D23/R', 620, 398, { ah: 60, unlisted: true }],
  [skus.low, 'Karsto金标蓄电池 L2-400', '金标', 'L2-400/H', 660, 420, { ah: 60, unlisted: true }],
  [skus.coolant, 'Karsto长效冷却液 -35℃ 4L', '长效', '', 88, 46, { category: 'refrigerant', unlisted: true }],
  [skus.oil, 'Karsto全合成机油 5W-30 4L', '全合成', '', 328, 168, { category: 'lube', unlisted: true }],
  [skus.gearOil, 'ZV自动变速箱油 ATF-6 1L', '自动挡', '', 98, 52, { category: 'mro', unlisted: true }],
]

/** Every name begins with its brand. */
export const allGoods: Goods[] = rows.map(([sku, name, series, model, retail, price, more]) => ({
  sku,
  name,
  brand: name.match(/^[a-z]+/i)![0],
  series,
  model,
  category: 'battery',
  retail,
  price,
  ...more,
}))

/**
 * Takes unknown because request data arrives unchecked; the strict comparison finds nothing for a
 * number or undefined.
 */
export const findGoods = (sku: unknown) => allGoods.find(goods => goods.sku === sku)

/** For a SKU that a record holds. */
export const goodsOf = (sku: string) => findGoods(sku)!

/** The code of a goods' n-th battery. */
export const codeOf = (sku: string, number: number) => `${sku}-${String(number).padStart(4, '0')}`

/** A code that begins with a SKU is a battery of it, so that every order can be delivered. */
export function goodsOfCode(code = ''): Goods | undefined {
  // An exact label match decides first, and its NcfProCode is looked up as a SKU. If that finds
  // nothing, the prefix is not tried.
  const label = labelled.find(({ QrCode }) => QrCode === code)
  // The first row whose SKU begins the code wins, so a new SKU must not be the start of another
  // one.
  return label ? findGoods(label.NcfProCode) : allGoods.find(goods => code.startsWith(goods.sku))
}

export const goodsFields = ({ sku, name, brand, series, model }: Goods) => ({
  goodsSku: sku,
  goodsName: name,
  goodsBrand: brand,
  goodsSeries: series,
  goodsModel: model,
})

/**
 * Batteries give model, voltage and capacity, such as '6-QW-60 12V60Ah'; only the lithium one
 * counts as 24 V. Goods without ah show the last part of the SKU, so 'LQ-35-4L' gives '4L'.
 */
export const specOf = ({ sku, model, ah }: Goods) =>
  ah ? `${model} ${sku === skus.lithium ? 24 : 12}V${ah}Ah` : sku.split('-').at(-1)!

/** A goods with all its data. */
export function goodsRecord(goods: Goods) {
  const { ah, sku, imgId = '0' } = goods
  // For 60 Ah at 12 V this gives '16.2' as goodsKg, 720 / 1000 = '0.72' as goodsKvah and 150 + 96
  // = 246 as the first measure of goodsVolume.
  const data = ah
    ? {
        cIdPath: '0|10000|10010',
        goodsAh: String(ah),
        goodsKg: (ah * 0.27).toFixed(1),
        goodsKvah: ((ah * (sku === skus.lithium ? 24 : 12)) / 1000).toFixed(2),
        goodsVolume: `${150 + Math.round(ah * 1.6)}*175*190`,
      }
    : { cIdPath: '0|20000|20010', goodsUnit: '瓶', saleUnit: '箱', auxiliaryUnit: '1箱=6瓶' }
  return { ...goodsFields(goods), goodsSpecs: specOf(goods), imgId, ...data }
}
