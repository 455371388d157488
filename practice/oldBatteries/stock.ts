/*
 * Holds the stock in two forms: coded batteries, tracked one by one through a status, and bulk
 * lines, of which only the tonnes still free are kept. Orders claim a battery by writing their id
 * on it, while bulk weight is simply subtracted from the lines of a unit and type. The functions
 * change the records in `world` directly, so whoever has fetched a record sees the change.
 */
import { exact, smallerOf, sum, type Amount } from '@/common/values/numbers'
import { daysAgo, timeText, type World } from '../practice'
import { brandRows, modelOf, types, type Model } from './catalogue'
import { nextId } from './fields'
import { companies } from './units'

/**
 * `holdBatteries` moves a battery from `inStock` to `onOrder`, and `releaseBatteries` moves it
 * back.
 */
export const batteryStatus = { inStock: 10, onOrder: 20, gone: 50 }

/** One coded battery, as the replies give it. */
export interface StockBattery {
  goodsId: string
  goodsHsNo: string
  /** The code that it came with. */
  goodsXsNo: string
  /**
   * The company id of the unit that has the battery.
   */
  goodsRecordId: string
  goodsType: string
  goodsBrandName: string
  goodsBrandId: string
  goodsBrandImgId: string
  goodsModel: string
  /** Kilograms. */
  goodsWeight: number
  goodsAh: number
  goodsJb: number
  goodsIsDamage: string
  goodsReceiverTime: string
  goodsStatus: number
  /**
   * The code of its pallet, or empty when it is on none.
   */
  goodsTpNo: string
  /** The order that holds it, or took it away. */
  outId?: string
}

/** Batteries of one type that came in bulk. */
export interface StockLine {
  goodsId: string
  goodsRecordId: string
  goodsType: string
  /** Tonnes that no order holds. */
  goodsCanuseWeight: number
  /**
   * The name of whoever it was bought from.
   */
  goodsSaleRecordName: string
  goodsReceiverTime: string
  /** The order that brought it. */
  outId?: string
  /** The tonnes that a batch intake brought. */
  intakeWeight?: number
}

declare module '../practice' {
  interface World {
    stockBatteries: StockBattery[]
    stockLines: StockLine[]
  }
}

export const batteryCode = (goodsId: string) => `JD0000${goodsId}`

/**
 * What a caller must supply; the fields left out here get defaults in `addBattery`.
 */
type NewBattery = Omit<StockBattery, 'goodsId' | 'goodsHsNo' | 'goodsReceiverTime' | 'goodsStatus' | 'goodsTpNo'>

/**
 * Values in `about` win over the defaults. The default `goodsHsNo` is made from the generated id,
 * so a caller that brings its own `goodsId` must pass the matching code too, as `addSamplePallets`
 * does.
 */
export function addBattery({ stockBatteries }: World, about: NewBattery & Partial<StockBattery>) {
  const goodsId = nextId(
    stockBatteries.map(battery => battery.goodsId),
    950001,
  )
  const battery: StockBattery = {
    goodsId,
    goodsHsNo: batteryCode(goodsId),
    goodsReceiverTime: timeText(),
    goodsStatus: batteryStatus.inStock,
    goodsTpNo: '',
    ...about,
  }
  stockBatteries.push(battery)
  return battery
}

export const isInStock = (battery: StockBattery) => battery.goodsStatus === batteryStatus.inStock

/**
 * Batteries of any status are included, also those that are gone. An `undefined` unit matches
 * none.
 */
export const batteriesOf = ({ stockBatteries }: World, unitId: string | undefined) =>
  stockBatteries.filter(battery => battery.goodsRecordId === unitId)

export const batteriesOn = ({ stockBatteries }: World, outId: string) =>
  stockBatteries.filter(battery => battery.outId === outId)

/**
 * The present status isn't checked and an earlier `outId` is overwritten, so callers must pick
 * batteries that are free. When an order is edited, `sellBatteries` therefore releases the old
 * ones first.
 */
export function holdBatteries(batteries: StockBattery[], outId: string) {
  for (const battery of batteries) Object.assign(battery, { goodsStatus: batteryStatus.onOrder, outId })
}

/**
 * Status plays no part here: a battery that is gone but still names the order would return to the
 * stock too.
 */
export function releaseBatteries(world: World, outId: string) {
  for (const battery of batteriesOn(world, outId))
    Object.assign(battery, { goodsStatus: batteryStatus.inStock, outId: undefined })
}

export function addStockLine(
  { stockLines }: World,
  about: Omit<StockLine, 'goodsId' | 'goodsReceiverTime'> & Partial<StockLine>,
) {
  const line = {
    goodsId: nextId(
      stockLines.map(line => line.goodsId),
      960001,
    ),
    goodsReceiverTime: timeText(),
    ...about,
  }
  stockLines.push(line)
  return line
}

/**
 * Lines come in the order in which they were added, which is what `takeStock` treats as their age.
 */
const linesOf = ({ stockLines }: World, unitId: string, type: string) =>
  stockLines.filter(line => line.goodsRecordId === unitId && line.goodsType === type)

export const usableTonnes = (world: World, unitId: string, type: string) =>
  sum(...linesOf(world, unitId, type).map(line => line.goodsCanuseWeight))

/** Takes from the oldest lines first; a negative weight goes back to the oldest. Check `usableTonnes` before. */
export function takeStock(world: World, unitId: string, type: string, tonnes: Amount) {
  let left = exact(tonnes)
  for (const line of linesOf(world, unitId, type)) {
    // Taking 0.8 from lines of 0.5 and 2 empties the first and leaves 1.7 on the second. With -0.3
    // the smaller value is -0.3 itself, so the first line grows by 0.3 and the rest stay as they
    // are. Weight beyond what the lines hold is dropped silently.
    const taken = smallerOf(left, line.goodsCanuseWeight)
    // Exact arithmetic keeps repeated takings from piling up rounding errors.
    line.goodsCanuseWeight = exact(line.goodsCanuseWeight).minus(taken).toNumber()
    left = left.minus(taken)
  }
}

/**
 * Must stay equal to `samplePallets.inStock`, or these batteries would carry a code that was never
 * issued. The pallet module imports this one, so importing the value from there would make a
 * circle.
 */
const pallet = 'T2600000001'

/**
 * `brand` is a position in `brandRows`, not a brand id.
 */
const sampleBatteries: [owner: string, brand: number, Model, goodsTpNo?: string][] = [
  [companies.shop, 0, 'AGM95-L5'],
  [companies.shop, 2, '6-QW-120'],
  [companies.shop, 0, 'AGM60-L2'],
  [companies.shop, 0, 'AGM60-L2'],
  [companies.shop, 1, '6-QW-45'],
  [companies.provider, 0, 'AGM95-L5', pallet],
  [companies.provider, 2, '6-QW-120', pallet],
  [companies.provider, 0, 'AGM95-L5'],
  [companies.provider, 0, 'AGM60-L2'],
  [companies.provider, 1, '55D23L'],
  [companies.provider, 3, '6-QW-45'],
  // The outlet's first three are on its open order.
  [companies.outlet, 0, 'AGM95-L5'],
  [companies.outlet, 1, '55D23L'],
  [companies.outlet, 3, '6-QW-45'],
  [companies.outlet, 2, '6-QW-120'],
  [companies.outlet, 3, '6-DZF-20'],
]

/** What is left beside the weight that the sample orders hold. */
const sampleLines: [owner: string, type: string, tonnes: number, from: string][] = [
  [companies.provider, types.above80, 4.2, '江岸区宏顺汽车维修店'],
  [companies.provider, types.below80, 2.65, '江岸区宏顺汽车维修店'],
  [companies.provider, types.eBike, 0.8, '硚口区利民废旧电池回收网点'],
  [companies.otherCentre, types.above80, 0.001, '青山区平安道路救援'],
  [companies.otherCentre, types.below80, 0.02, '青山区平安道路救援'],
  [companies.farCentre, types.above80, 0.5, '东西湖区常青汽车电器'],
  [companies.transferPoint, types.above80, 18.5, '武汉骏途蓄电池服务有限公司'],
  [companies.transferPoint, types.below80, 9.25, '武汉骏途蓄电池服务有限公司'],
]

/**
 * Runs before the sample orders, one of which takes the outlet's first three batteries from here.
 */
export function addSampleStock(world: World) {
  const goodsReceiverTime = daysAgo(3)
  for (const [goodsRecordId, brand, goodsModel, goodsTpNo = ''] of sampleBatteries) {
    // Type, capacity, plates and weight come from the model, so a row needs only its name.
    const { type, ah, plates, weight } = modelOf(goodsModel)
    const { brandId, brandName, brandImgId } = brandRows[brand]
    addBattery(world, {
      goodsRecordId,
      goodsXsNo: '',
      goodsType: type,
      goodsBrandName: brandName,
      goodsBrandId: brandId,
      goodsBrandImgId: brandImgId,
      goodsModel,
      goodsWeight: weight,
      goodsAh: ah,
      goodsJb: plates,
      goodsIsDamage: '-1',
      goodsTpNo,
      goodsReceiverTime,
    })
  }
  for (const [goodsRecordId, goodsType, goodsCanuseWeight, goodsSaleRecordName] of sampleLines)
    addStockLine(world, { goodsRecordId, goodsType, goodsCanuseWeight, goodsSaleRecordName, goodsReceiverTime })
  // Bought from a company that has no account here.
  addStockLine(world, {
    goodsId: '959001',
    goodsRecordId: companies.plant,
    goodsType: types.ups,
    goodsCanuseWeight: 1.4,
    intakeWeight: 1.4,
    goodsSaleRecordName: '武汉长江通信机房设备有限公司',
    goodsReceiverTime,
  })
}
