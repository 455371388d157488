import { skus } from './goods'

type Row = [brand: string, maker: string, car: string, model: string, engines: string[], skus: string[]]

const rows: Row[] = [
  ['奥迪', '一汽奥迪', 'A6L', 'A6L', ['2.0T 2020', '3.0T 2022'], [skus.set, skus.agm80]],
  ['宝马', '华晨宝马', '5系', '5系', ['2.0T 2021'], [skus.set]],
  ['本田', '东风本田', '思域', '思域', ['1.5T 2019', '1.5T 2022'], [skus.efb, skus.v7small]],
  ['比亚迪', '比亚迪汽车', '秦PLUS', '秦PLUS DM-i', ['1.5L 2023'], []],
  ['大众', '上汽大众', '朗逸', '朗逸', ['1.5L 2021', '1.4T 2019'], [skus.agm60, skus.plain60]],
  ['大众', '上汽大众', '帕萨特', '帕萨特', ['2.0T 2020'], [skus.agm80]],
  ['大众', '上汽大众', '帕萨特', '帕萨特 插电混动', ['1.4T 2022'], [skus.agm60]],
  ['大众', '一汽大众', '迈腾', '迈腾', ['2.0T 2018', '2.0T 2021'], [skus.agm80, skus.v7large]],
  ['丰田', '一汽丰田', '卡罗拉', '卡罗拉', ['1.2T 2019', '1.8L 2021'], [skus.efb, skus.zv60]],
  ['五菱', '上汽通用五菱', '宏光S', '宏光S', ['1.5L 2018'], [skus.v7small]],
]

/** The order server's car models. An engine is its displacement and year. */
export const carModels = rows.map(([brand, maker, car, model, engines, skus]) => ({
  brand,
  maker,
  car,
  model,
  engines,
  skus,
}))

export const brandLetters = { 奥迪: 'A', 宝马: 'B', 本田: 'B', 比亚迪: 'B', 大众: 'D', 丰田: 'F', 五菱: 'W' }
export const hotBrands = ['大众', '丰田', '本田']

/** The one VIN that is known: the one that every uploaded picture is read as. */
export const knownVin = { vin: 'LSVAG2180E2100001', model: '朗逸' }
