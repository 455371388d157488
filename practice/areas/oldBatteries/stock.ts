/*
 * Answers the stock requests for old batteries: what a unit holds, what a scanned code belongs to,
 * the taking in of a consumer's battery, and the search lists for its form. Single batteries live
 * in `world.stockBatteries` and bulk goods in `world.stockLines`; `start` creates both before the
 * samples go in. Group totals and the batteries of one group pass through the same selection and
 * grouping, so a total agrees with the list it opens.
 */
import { ahRows, brandRows, consumerRule, modelRows, products, typeRows } from '../../oldBatteries/catalogue'
import { isPositive } from '../../oldBatteries/fields'
import { addBrandPictures } from '../../oldBatteries/pictures'
import {
  addBattery,
  addSampleStock,
  batteriesOf,
  batteryCode,
  isInStock,
  usableTonnes,
  type StockBattery,
} from '../../oldBatteries/stock'
import { signedIn, type Caller } from '../../oldBatteries/units'
import { no, ok, type Area, type Handler, type World } from '../../practice'

type Fields = Record<string, string>

/**
 * A missing keyword counts as empty text, which every name includes, so a search without text
 * lists all rows. Case and outer spaces of the keyword don't matter.
 */
const has = (name: string, keyword = '') => name.toLowerCase().includes(keyword.trim().toLowerCase())

/** By `showType`: type, ampere-hours, plates or pallet. */
const groupOf = ({ goodsType, goodsAh, goodsJb, goodsTpNo }: StockBattery, showType = '1') =>
  String({ 2: goodsAh, 3: goodsJb, 4: goodsTpNo }[showType] ?? goodsType)

/** What is in stock, with the batteries of an order that is edited. Filter 0 without an order gives the sold ones too. */
function offered({ goodsStatus, orderId, hasTpNo }: Fields, world: World, { unit }: Caller) {
  // With an order, status '10' still gives only what is in stock, while another status adds the
  // batteries whose `outId` is that order. Without an order, '0' lets everything through.
  const isWanted = (battery: StockBattery) =>
    isInStock(battery) || (orderId ? goodsStatus !== '10' && battery.outId === orderId : goodsStatus === '0')
  // '-1' leaves out batteries that already have a pallet number.
  return batteriesOf(world, unit?.id).filter(battery => isWanted(battery) && !(hasTpNo === '-1' && battery.goodsTpNo))
}

const groupTotals = signedIn((fields, world, caller) => {
  // Keys are text, whatever field they come from. Keys 60, 45, 60 give two rows: 60 with a total
  // of 2, and 45 with 1.
  const keys = offered(fields, world, caller).map(battery => groupOf(battery, fields.showType))
  return ok([...new Set(keys)].map(key => ({ goods_type: key, totalNum: keys.filter(other => other === key).length })))
})

const usableStock: Handler = ({ fields: { recordId } }, world) => {
  // The types come from bulk lines and single batteries alike, with no test for being in stock;
  // the weight is left to `usableTonnes`.
  const goods = [...world.stockLines, ...world.stockBatteries].filter(row => row.goodsRecordId === recordId)
  return ok(
    [...new Set(goods.map(row => row.goodsType))].map(type => ({
      goods_type: type,
      goods_canuse_weight: usableTonnes(world, recordId, type).toNumber(),
    })),
  )
}

/**
 * Empty codes must not match: `takeIn` stores '' for a battery without a `goodsXsNo`, so without
 * the first test an empty code would find such a battery.
 */
const hasCode = (battery: StockBattery, code: string) =>
  Boolean(code) && [battery.goodsHsNo, battery.goodsXsNo].includes(code)

/**
 * `x?s=ABC&t=1` is looked up as ABC, while a plain ABC has no match and is used as it stands. A
 * battery in the world's stock list wins over a catalogue product with the same code, and a code
 * found in neither is still answered with ok, only without data.
 */
const lookUp: Handler = ({ fields: { s = '' } }, { stockBatteries }) => {
  // A label's picture holds an address with the code in it.
  const code = s.match(/[?&]s=([^&]*)/)?.[1] ?? s
  return ok(stockBatteries.find(battery => hasCode(battery, code)) ?? products.find(({ QrCode }) => QrCode === code))
}

const takeIn = signedIn((fields, world, { unit }) => {
  const { goodsRecordId, goodsXsNo = '', goodsType, goodsBrandName, goodsModel, goodsWeight, goodsAh } = fields
  // A battery can only be taken in for the caller's own unit, whatever unit the form names.
  if (!unit || unit.id !== goodsRecordId) return no('无权为该单位入库')
  if (!typeRows.some(row => row.typeName === goodsType)) return no('电池类型不能为空')
  // '请选择' means "please choose", so a picker left on its prompt counts as no model.
  if (!goodsBrandName || !goodsModel || goodsModel === '请选择') return no('电池品牌和型号不能为空')
  if (!isPositive(goodsWeight) || !isPositive(goodsAh)) return no('电池重量或安时数不正确')
  // Digits only, so 0 plates are accepted and 2.5 are not. A missing field is tested as the text
  // 'undefined' and refused.
  if (!/^\d+$/.test(fields.goodsJb)) return no('极板数不正确')
  if (!/^1\d{10}$/.test(fields.goodsSaleRecordMobile)) return no('消费者手机号不正确')
  // Only batteries still in stock block a code, so one that has left can come in again under the
  // same code. A battery without a code is never a duplicate.
  if (batteriesOf(world, unit.id).some(battery => isInStock(battery) && hasCode(battery, goodsXsNo)))
    return no('该电池已在库中')
  // The form sends text, so the figures become numbers here, after the checks above. Only the
  // fields named here are passed on.
  const { goodsId, goodsHsNo } = addBattery(world, {
    goodsRecordId,
    goodsXsNo,
    goodsType,
    goodsBrandName,
    goodsBrandId: fields.goodsBrandId ?? '',
    goodsBrandImgId: fields.goodsBrandImgId ?? '',
    goodsModel,
    goodsWeight: Number(goodsWeight),
    goodsAh: Number(goodsAh),
    goodsJb: Number(fields.goodsJb),
    goodsIsDamage: fields.goodsIsDamage ?? '',
  })
  return ok({ goodsId, goodsHsNo })
})

export default {
  title: '旧电订单',
  after: ['oldBatteries/accounts'],
  start(world) {
    // A world that has its stock keeps it; filling it again would undo what was taken in since.
    if (world.stockBatteries) return
    world.stockBatteries = []
    world.stockLines = []
    addSampleStock(world)
    addBrandPictures(world)
  },
  endpoints: {
    'battery goodsAppController/queryGoodsList': usableStock,
    'battery goodsAppController/queryGoodsTotalByRecord': groupTotals,
    'battery goodsAppController/queryGoodsInfoByRecordAndType': signedIn((fields, world, caller) =>
      ok(offered(fields, world, caller).filter(battery => groupOf(battery, fields.showType) === fields.typeName)),
    ),
    'battery goodsAppController/queryGoodsQrcode': lookUp,
    'battery goodsAppController/addReceiverGoodsFormConsumer': takeIn,

    'battery goodsAppController/queryGoodsTypeList': ({ fields: { typeName, modelId } }) => {
      // With a `modelId` only that model's type is offered. An unknown model leaves undefined to
      // compare with, so no type that has an id passes.
      const model = modelRows.find(row => row.modelId === modelId)
      return ok(typeRows.filter(row => has(row.typeName, typeName) && (!modelId || row.typeId === model?.typeId)))
    },
    'battery goodsAppController/queryGoodsBrandList': ({ fields }) =>
      ok(brandRows.filter(row => has(row.brandName, fields.brandName))),
    'battery goodsAppController/queryGoodsModelList': ({ fields: { modelName, typeId } }) =>
      ok(modelRows.filter(row => has(row.modelName, modelName) && (!typeId || row.typeId === typeId))),
    'battery goodsAppController/queryGoodsAhList': ({ fields }) =>
      ok(ahRows.filter(row => has(row.ahName, fields.ahName))),
    'battery baseSettingRuleController/getSaleMessage': ({ fields }) =>
      ok(fields.ruleType === 'HSGZ' ? consumerRule : []),
  },
  codes: [
    { text: '旧电入库：生产系统赋码的电池', code: products[0].QrCode },
    { text: '旧电入库：江岸区宏顺库中的电池', code: batteryCode('950001') },
  ],
} satisfies Area
