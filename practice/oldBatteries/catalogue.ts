export const types = {
  above80: '汽车电池80AH以上',
  below80: '汽车电池80AH以下',
  eBike: '电动车电池',
  motorcycle: '摩托车电池',
  ups: 'UPS电池',
}

export const typeRows = Object.values(types).map((typeName, at) => ({ typeId: String(at + 1), typeName }))

/** Pictures are files of the recycling backend. */
export const brandRows = [
  { brandId: '1', brandName: 'Karsto', brandImgId: '9111' },
  { brandId: '2', brandName: 'Orvel', brandImgId: '9112' },
  { brandId: '3', brandName: '北辰动力', brandImgId: '' },
  { brandId: '4', brandName: '其他品牌', brandImgId: '' },
]

const models = {
  'AGM95-L5': { type: types.above80, ah: 95, plates: 17, weight: 26.4 },
  '6-QW-120': { type: types.above80, ah: 120, plates: 19, weight: 31.5 },
  'AGM60-L2': { type: types.below80, ah: 60, plates: 13, weight: 17.6 },
  '55D23L': { type: types.below80, ah: 65, plates: 13, weight: 15.2 },
  '6-QW-45': { type: types.below80, ah: 45, plates: 11, weight: 12.3 },
  '6-DZF-20': { type: types.eBike, ah: 20, plates: 0, weight: 6.2 },
  'YTX7A-BS': { type: types.motorcycle, ah: 7, plates: 0, weight: 2.4 },
  '6-GFM-100': { type: types.ups, ah: 100, plates: 0, weight: 29.8 },
}

export type Model = keyof typeof models

export const modelOf = (name: Model) => models[name]

export const modelRows = Object.entries(models).map(([modelName, { type }], at) => ({
  modelId: String(at + 1),
  modelName,
  typeId: typeRows.find(row => row.typeName === type)!.typeId,
}))

export const ahRows = Object.values(models)
  .sort((one, other) => one.ah - other.ah)
  .map(({ ah, plates }) => ({ ahName: String(ah), ahJbs: plates }))

const product = (QrCode: string, Brand: string, InvType: Model) => {
  const { ah, weight } = models[InvType]
  return { QrCode, Brand, InvType, ah, weight }
}

/** What the production system knows of the batteries that it coded. */
export const products = [
  product('KS2611080001', 'Karsto', 'AGM60-L2'),
  product('KS2611080002', 'Karsto', 'AGM60-L2'),
  product('OV2610150007', 'Orvel', '55D23L'),
]

/** What an intake asks about the consumer: 0 nothing, 1 optional, 2 required. */
export const consumerRule = [
  { messageName: 'DWMC', messageStusta: 1 },
  { messageName: 'SJH', messageStusta: 2 },
  { messageName: 'SFZH', messageStusta: 1 },
  { messageName: 'SZDQ', messageStusta: 0 },
  { messageName: 'CPH', messageStusta: 1 },
]
