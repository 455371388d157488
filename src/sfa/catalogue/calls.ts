import { callOrderServer, requests, type Fields } from '@/common/requests/backend'
import { sameCode } from '@/common/values/codes'
import { dataOf, listIn, Refusal, rowsOf, type Maybe } from '@/common/requests/reply'
import { buyerUserId, loginUserId, ownUserId, shopId } from '../cart/buyer'
import type { CartLine } from '../cart/calls'
import type { FilterOptions, GoodsChoice } from '../goods/filter'
import type { BrandGroup } from './brands'

type CatalogueGoods = Omit<CartLine, 'goodsCount'>

export async function readFilterOptions(): Promise<FilterOptions> {
  type Classes = Partial<Record<'model' | 'brand' | 'series', Maybe<string[]>>>
  const classes = dataOf(await requests.sfa<Classes>('actOrder/getGoodsClass', { actId: 0 }))
  return { model: listIn(classes?.model), brand: listIn(classes?.brand), series: listIn(classes?.series) }
}

interface GoodsSearch extends GoodsChoice {
  keyWord: string
  /** Only goods that earn a cash reward. */
  cashReward: boolean
}

export const readCatalogue = async ({ keyWord, brand, series, model, cashReward }: GoodsSearch) =>
  rowsOf(
    await requests.sfa<CatalogueGoods[]>('actOrder/listActGoods', {
      actId: 0,
      keyWord,
      brands: brand,
      series,
      model,
      page: 1,
      limit: 999,
      sfaUserId: buyerUserId(),
      userId: shopId() || loginUserId(),
      xjJL: cashReward ? 1 : '',
    }),
  )

/** What the order server passes on from the car data service. */
interface CarData<Row> {
  status?: number | string
  message?: string
  data?: Maybe<Row[]>
}

const askCars = <Row>(optCode: string, fields?: Fields) =>
  callOrderServer<CarData<Row>>('electronicWarranty.service', optCode, fields)

const carRows = async <Row>(optCode: string, fields?: Fields) =>
  listIn(dataOf(await askCars<Row>(optCode, fields))?.data)

export interface CarModel {
  cm_brand: string
  cm_factory: string
  cm_model: string
}

export interface Engine {
  cm_displacement: string
  cm_model_year: string
}

export interface Car {
  cm_car: string
  cm_models?: Maybe<string[]>
}

export const readBrands = () => carRows<BrandGroup>('getModelBrand')

export const readMakers = (brand: string) =>
  carRows<{ cm_factory: string; cm_cars?: Maybe<Car[]> }>('getFactoryModel', { obj: brand })

export const readEngines = (car: CarModel) =>
  carRows<Engine>('getDisplacementModelYear', {
    obj: { cmBrand: car.cm_brand, cmFactory: car.cm_factory, cmModel: car.cm_model },
  })

/** The brands that match are left out. */
export const findModels = async (text: string) =>
  (await carRows<CarModel & { is_brand?: unknown }>('getVehicleTypeFuzzySearch', { obj: text })).filter(
    row => !row.is_brand,
  )

/** These prices are always those of the user itself, also when it orders for a shop. */
async function readFitting(optCode: string, obj: Fields) {
  const reply = await askCars<CatalogueGoods>(optCode, { obj, sfaUserId: ownUserId() })
  const found = dataOf(reply)
  if (found && !sameCode(found.status, 200)) throw new Refusal(reply, found.message || undefined)
  return listIn(found?.data)
}

export const readGoodsForCar = (car: CarModel & Engine) =>
  readFitting('getProductInfoByModel', { brand_category_code: 'car_battery_part', ten_brand_code: '', ...car })

export const readGoodsForVin = (vin: string) =>
  readFitting('getBaterryInfoByVin', { productType: 'car_battery_part', brandCode: '', vin })
