/*
 * Answers questions about old-battery stock and pallets from the stock of the caller's own unit.
 * Two existing endpoints are extended: when a request matches, its stock is narrowed by status and
 * then summed per group or listed for one group, and otherwise the next handler answers. Both
 * answers group by keyOf, so a goods_type from the totals can come back as typeName. Two further
 * endpoints issue a pallet code and put batteries on it, and the links offer sample pages for
 * these flows.
 */
import { sum } from '@/common/values/numbers'
import type { Extension } from '../../area'
import { types } from '../../oldBatteries/catalogue'
import { addSamplePallets, fillPallet, issuePalletCode, samplePallets } from '../../oldBatteries/pallets'
import { batteriesOf, batteryCode, isInStock, type StockBattery } from '../../oldBatteries/stock'
import { callerOf, companies, signedIn, type Caller } from '../../oldBatteries/units'
import { no, ok, type Area, type World } from '../../practice'

type Fields = Record<string, string>

/** Filter 0 has no entry: it lets all through. */
const statesOf: Record<string, number[] | undefined> = { 10: [10], 25: [20, 30, 40], 55: [50, 60], 60: [60] }

/**
 * An unlisted status gives undefined, and the `?? true` then keeps every battery. A listed one
 * keeps its states: 25 keeps batteries in 20, 30 or 40, while 60 keeps only 60. Each row is a copy
 * carrying the caller's platform, so the stored battery is not changed.
 */
const filtered = ({ goodsStatus }: Fields, world: World, { unit }: Caller) =>
  batteriesOf(world, unit?.id)
    .filter(battery => statesOf[goodsStatus]?.includes(battery.goodsStatus) ?? true)
    .map(battery => ({ ...battery, goodsSysPlatform: unit?.platform }))

/**
 * The grouping depends on the request: showType 4 groups by pallet code, and any other value by
 * battery type.
 */
const keyOf = (battery: StockBattery, { showType }: Fields) =>
  showType === '4' ? battery.goodsTpNo : battery.goodsType

function totals(stock: StockBattery[], fields: Fields) {
  return ok(
    [...new Set(stock.map(battery => keyOf(battery, fields)))].map(key => {
      // A group is never empty, because its key was taken from this same stock. The stock is
      // scanned once per key.
      const group = stock.filter(battery => keyOf(battery, fields) === key)
      const total = (name: 'goodsWeight' | 'goodsJb' | 'goodsAh') => sum(...group.map(row => row[name])).toNumber()
      return {
        goods_type: key,
        totalNum: group.length,
        totalWeight: total('goodsWeight'),
        totalJb: total('goodsJb'),
        totalAh: total('goodsAh'),
      }
    }),
  )
}

/**
 * Needs the same showType as the totals request, or typeName is compared with the wrong property
 * and nothing matches.
 */
const batteries = (stock: StockBattery[], fields: Fields) =>
  ok(stock.filter(battery => keyOf(battery, fields) === fields.typeName))

/** Answers from the caller's stock where the question is the warehouse's. */
const answering =
  (isOurs: (fields: Fields) => boolean, answer: (stock: StockBattery[], fields: Fields) => unknown): Extension =>
  (request, world, next) => {
    const { fields } = request
    const caller = callerOf(request, world)
    // Both a known caller and a matching request are needed; if either is missing, the request
    // passes on unchanged to the next handler.
    return caller && isOurs(fields) ? answer(filtered(fields, world, caller), fields) : next()
  }

/** The provider's batteries that are on no pallet, as a gathering leaves them. */
function gathered(world: World) {
  const free = batteriesOf(world, companies.provider).filter(battery => isInStock(battery) && !battery.goodsTpNo)
  // One entry per battery type, in order of first appearance. Three free batteries of types A, B,
  // A give A with count 2 and B with count 1.
  return [...new Set(free.map(battery => battery.goodsType))].map(typeName => {
    const info = free
      .filter(battery => battery.goodsType === typeName)
      .map(({ goodsId, goodsHsNo, goodsModel, goodsBrandImgId: brandImgId }) => ({
        goodsId,
        goodsHsNo,
        goodsModel,
        brandImgId,
      }))
    return { typeName, info, count: info.length }
  })
}

const pages = '/recycle/pages/oldBatLibrary'
const palletList = (code: string, filter = 0) => `${pages}/sc_oldBatList?text=${code}&goodsStatus=${filter}&showType=4`
const typeQuery = `text=${encodeURIComponent(types.above80)}`

export default {
  title: '旧电转运',
  after: ['oldBatteries', 'transfers/transfers'],
  // Samples are added only while the world has no pallet codes, so existing pallets survive
  // another start.
  start(world) {
    if (!world.palletCodes) addSamplePallets(world)
  },
  endpoints: {
    'battery goodsAppController/getGoodsTpNo': signedIn((_fields, world) => ok(issuePalletCode(world))),
    'battery goodsAppController/updateGoodsTpNo': signedIn(({ goodsTpNo = '', goodsIdStrList }, world, { unit }) => {
      // An empty id list must become an empty array here, since splitting an empty string would
      // yield one empty id. fillPallet reports a problem as its return value, which becomes the
      // refusal.
      const problem = fillPallet(world, unit?.id, goodsTpNo, goodsIdStrList ? goodsIdStrList.split(',') : [])
      return problem ? no(problem) : ok()
    }),
  },
  extends: {
    // The picker asks with another `type`, the stock's weights without a status.
    'battery goodsAppController/queryGoodsTotalByRecord': answering(
      ({ type, goodsStatus }) => type === '1' && Boolean(goodsStatus),
      totals,
    ),
    'battery goodsAppController/queryGoodsInfoByRecordAndType': answering(({ type }) => !type, batteries),
  },
  links(world) {
    // Built once and shared by the two links that open the steps of creating a pallet.
    const handOver = { keptGathering: gathered(world) }
    return [
      { text: '仓库与托盘', as: 'provider', page: `${pages}/sc_oldBatLibrary` },
      { text: '在库的托盘', as: 'provider', page: palletList(samplePallets.inStock) },
      { text: '部分出库的托盘', as: 'provider', page: palletList(samplePallets.partlyDispatched, 10) },
      { text: '仓库：一个类型', as: 'provider', page: `${pages}/sc_oldBatList?${typeQuery}&goodsStatus=0&showType=1` },
      { text: '新建托盘码', as: 'provider', page: `${pages}/addTp`, handOver },
      { text: '新托盘的已选旧电', as: 'provider', page: `${pages}/selBatList`, handOver },
      { text: '托盘码创建成功', as: 'provider', page: `${pages}/addSucc?dianchi=${samplePallets.inStock}` },
      { text: '全部旧电：收储中心', as: 'centre', page: `${pages}/oldBatLibrary` },
      { text: '全部旧电：工厂', as: 'plant', page: `${pages}/oldBatLibrary` },
      { text: '旧电明细：工厂', as: 'plant', page: `${pages}/oldBatList?${typeQuery}&goodsStatus=60` },
    ]
  },
  codes: ['950009', '950010', '950011'].map(id => ({ text: '新建托盘：骏途库中无托盘的电池', code: batteryCode(id) })),
} satisfies Area
