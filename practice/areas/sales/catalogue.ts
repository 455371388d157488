/*
 * Answers the catalogue side of ordering: filter options, offers, the shared cart and a chain of
 * car lookups. The first handlers find a dealer or the offers of an actId in the world and reply
 * through ok or a refusal. The car handlers are built by carData instead; they read the request's
 * obj and fixed car lists, never the world. A page can walk from brand to maker and model, then to
 * an engine, and the model's skus finally lead back to rows of catalogueOffers.
 */
import { cutPage, done, ok, type Area, type Call, type Handler, type World } from '../../practice'
import { answer, fits, isFound, type Fields } from '../../sales/answer'
import { unknownCode } from '../../sales/batteries'
import { catalogueOffers, offerRow, offersOf } from '../../sales/campaigns'
import { brandLetters, carModels, hotBrands, knownVin } from '../../sales/cars'
import { cartLines, changeCart } from '../../sales/carts'
import { dealerOf, noSupplier, type Dealer } from '../../sales/dealers'
import { goodsOf, goodsOfCode } from '../../sales/goods'
import { noDealer } from '../../sales/placing'

/**
 * Keeps the first appearance of each text, in order, and drops empty ones: ['a', '', 'a', 'b']
 * becomes ['a', 'b'].
 */
const distinct = (texts: string[]) => [...new Set(texts)].filter(Boolean)

const filters = answer(({ actId }, world) => {
  const goods = offersOf(world, Number(actId)).map(offer => goodsOf(offer.sku))
  // Each list is drawn from all goods of the activity, so choosing a brand does not narrow the
  // models or series offered.
  const options = (field: 'model' | 'brand' | 'series') => distinct(goods.map(each => each[field]))
  return ok({ model: options('model'), brand: options('brand'), series: options('series') })
})

const listGoods = answer((fields, world) => {
  if (!dealerOf(world, fields.sfaUserId)) return noDealer
  // An offer stays when every test passes. The cash reward test works just for xjJL '1'; with
  // another value, or none, goods without a reward stay in too.
  const offers = offersOf(world, Number(fields.actId)).filter(offer => {
    const { sku, name, brand, series, model, cashReward } = goodsOf(offer.sku)
    return (
      isFound(fields.keyWord, [sku, name, series, model]) &&
      fits(fields.brands, brand) &&
      fits(fields.series, series) &&
      fits(fields.model, model) &&
      (fields.xjJL !== '1' || cashReward)
    )
  })
  // The total counts all matching offers, not the rows of the cut page, so the page can tell
  // whether more follow.
  return ok(cutPage(offers, fields).map(offerRow), { total: offers.length })
})

/**
 * Finds the buyer before the step runs, so the cart steps can rely on a dealer that exists; an
 * unknown userId ends in noDealer.
 */
const forBuyer = (step: (buyer: Dealer, fields: Fields, world: World) => unknown) =>
  answer((fields, world) => {
    const buyer = dealerOf(world, fields.userId)
    return buyer ? step(buyer, fields, world) : noDealer
  })

const supplier = answer(({ userId }, world) => {
  // Two lookups in a row: the user's dealer, then the dealer its supplierId names. A gap at either
  // one, or an empty name, falls through to noSupplier.
  const distName = dealerOf(world, dealerOf(world, userId)?.supplierId)?.name
  return distName ? ok({ distName }) : noSupplier
})

/** The order server passes on what the car data service answers, with a status of its own. */
const carData =
  (rowsOf: (call: Call) => unknown[]): Handler =>
  ({ call }) =>
    done({ status: 200, data: rowsOf(call!) })

/**
 * Built once and shared by brandGroups and searchModels. The search copies a row before it adds
 * is_brand, which keeps the mark out of the groups.
 */
const brands = Object.entries(brandLetters).map(([cm_brand, cm_brand_letter]) => ({
  cm_brand,
  cm_brand_letter,
  cm_brand_image_url: '',
}))

/**
 * The first group is a part of the second and keeps the order of brandLetters, not that of
 * hotBrands.
 */
const brandGroups = () => [
  { key: '热门', list: brands.filter(brand => hotBrands.includes(brand.cm_brand)) },
  { key: '全部', list: brands },
]

/**
 * Turns the flat model list into a tree of maker, car and models for one brand. An unknown brand
 * gives an empty list.
 */
function makersOf(brand: string) {
  const models = carModels.filter(each => each.brand === brand)
  return distinct(models.map(each => each.maker)).map(cm_factory => {
    const made = models.filter(each => each.maker === cm_factory)
    // The inner flatMap filters and maps at once: a model of another car yields an empty array,
    // which vanishes when flattened.
    const cm_cars = distinct(made.map(each => each.car)).map(cm_car => ({
      cm_car,
      cm_models: made.flatMap(each => (each.car === cm_car ? each.model : [])),
    }))
    return { cm_factory, cm_cars }
  })
}

const findModel = (brand: string, maker: string, model: string) =>
  carModels.find(each => each.brand === brand && each.maker === maker && each.model === model)

const enginesOf = ({ cmBrand, cmFactory, cmModel }: Call) =>
  (findModel(cmBrand, cmFactory, cmModel)?.engines ?? []).map(engine => {
    // An engine is one text with a space between its two parts: '1.4T 2018' gives '1.4T' and
    // '2018'. A further space would cut off the rest.
    const [cm_displacement, cm_model_year] = engine.split(' ')
    return { cm_displacement, cm_model_year }
  })

/** The brands that match stand among the models. */
const searchModels = (word: string) =>
  word
    ? [
        ...brands.filter(brand => isFound(word, [brand.cm_brand])).map(brand => ({ ...brand, is_brand: 1 })),
        ...carModels
          .filter(({ maker, model }) => isFound(word, [maker, model]))
          .map(({ brand, maker, model }) => ({ cm_brand: brand, cm_factory: maker, cm_model: model })),
      ]
    : []

/**
 * Rows follow the order of catalogueOffers, and a sku with two offers there gives two rows. The
 * empty default covers callers whose model was not found.
 */
const fitting = (skus: string[] = []) => catalogueOffers.filter(offer => skus.includes(offer.sku)).map(offerRow)

function goodsForModel({ cm_brand, cm_factory, cm_model, cm_displacement, cm_model_year }: Call) {
  const model = findModel(cm_brand, cm_factory, cm_model)
  // Joins again what enginesOf split, so both must use the same single space. The skus belong to
  // the model: the engine decides whether goods are shown, not which.
  return model?.engines.includes(`${cm_displacement} ${cm_model_year}`) ? fitting(model.skus) : []
}

/**
 * One VIN is known and stands for one model; any other text gives an empty list, not an error.
 */
const goodsForVin = ({ vin }: Call) =>
  vin === knownVin.vin ? fitting(carModels.find(each => each.model === knownVin.model)?.skus) : []

const cars = 'order electronicWarranty.service'

export default {
  title: '新电池订单',
  after: ['sales/records'],
  endpoints: {
    'sfa actOrder/getGoodsClass': filters,
    'sfa actOrder/listActGoods': listGoods,
    'sfa actOrder/queryBarcodeSku': answer(({ barcode }) => {
      const goods = goodsOfCode(barcode)
      return goods ? ok({ goodsSku: goods.sku }) : unknownCode
    }),
    'sfa actOrder/getDistName': supplier,
    'sfa actOrder/querySfaGoodsCartList': forBuyer((buyer, { actId }, world) =>
      ok(cartLines(world, buyer, Number(actId))),
    ),
    'sfa actOrder/updateSfaGoodsCart': forBuyer((buyer, fields, world) => changeCart(world, buyer, fields)),

    [`${cars}/getModelBrand`]: carData(brandGroups),
    [`${cars}/getFactoryModel`]: carData(({ obj }) => makersOf(obj)),
    [`${cars}/getDisplacementModelYear`]: carData(({ obj }) => enginesOf(obj)),
    [`${cars}/getVehicleTypeFuzzySearch`]: carData(({ obj }) => searchModels(obj)),
    [`${cars}/getProductInfoByModel`]: carData(({ obj }) => goodsForModel(obj)),
    [`${cars}/getBaterryInfoByVin`]: carData(({ obj }) => goodsForVin(obj)),
  },
} satisfies Area
