import { exact, fixed, smallerOf, sum, type Amount } from '@/common/values/numbers'
import { serverTime } from '@/common/values/dates'
import { timeText, type World } from '../practice'
import { brandRows, modelOf, modelRows, typeRows, type Model } from './catalogue'
import { obtainedCoupons } from './coupons'
import { nextId } from './fields'
import type { WarrantyCard } from './orders'
import { addBattery, addStockLine, batteryStatus, type StockBattery } from './stock'
import { companies, type Caller, type Unit } from './units'

export const transferStates = { toShip: 10, inTransit: 20, toStore: 30, done: 40, void: 50 }

/** A battery's `goodsStatus` on the road, and at the factory. */
export const loadStatus = { inTransit: 40, stored: 60 }

export interface Driver {
  carId: string
  /** The driver's own account, where there is one. */
  carUserId: string
  carRecordId: string
  carDriverName: string
  carDriverMobile: string
  carDept: string
  carNo: string
  carImgId: string
}

/** What a transfer takes of one stock line, and the coded battery that stands for it. */
export interface TransferLine {
  tgGoodsId: string
  tgGoodsType: string
  /** Tonnes. */
  tgGoodsWeight: number
  tgGoodsCount: number | ''
  /** The line's amount. */
  tgGoodsPrice: number
  goodsSaleRecordName: string
  hasCashCoupon: 1 | ''
  warrantList: (WarrantyCard & { warranty_id: string })[]
  batteryId: string
}

interface SettlementLine {
  tgGoodsType: string
  tgGoodsWeight: number
  tgActuleCount: number
  tgWaterWeight: number
  tgGoodsActulePrice: number
  tgTotalPrice: number
  tgCouponPrice: number
}

export interface Settlement {
  time: string
  grossWeight: number
  netWeight: number
  amount: number
  lines: SettlementLine[]
  /** What the factory's office adds later. */
  allowance?: number
  fines?: number
  edhk?: number
}

/** A load on its way to a factory. Both parties stand in it as they were when it was made. */
export interface Transfer {
  toId: string
  toNo: string
  addTime: string
  status: number
  shipper: Unit
  factory: Unit
  driver?: Driver
  /** Where it is empty, the driver's own vehicle goes. */
  carNo: string
  /** The payee. */
  receiver: string
  toExceptDate: string
  toZyNo: string
  toRemark: string
  toWbImg: string
  checkIn?: { qdLat: string; qdLng: string; qdAdder: string }
  lines: TransferLine[]
  startTime?: string
  minutes?: number
  settlement?: Settlement
}

declare module '../practice' {
  interface World {
    transfers: Map<string, Transfer>
    drivers: Driver[]
  }
}

declare module './stock' {
  interface StockBattery {
    /** The transfer that it is loaded on, or that took it away. */
    toId?: string
  }
}

export const isTransferIn = (transfer: Transfer, ...names: (keyof typeof transferStates)[]) =>
  names.some(name => transferStates[name] === transfer.status)

export const tonnesOf = (lines: { tgGoodsWeight: number }[]) => sum(...lines.map(line => line.tgGoodsWeight)).toNumber()
export const yuanOf = (lines: TransferLine[]) => sum(...lines.map(line => line.tgGoodsPrice)).toNumber()

export const factoryKind = (unit: Unit) => (unit.id === companies.plant ? '自营单位' : '外部单位')

export const loadOf = ({ stockBatteries }: World, toId: string) =>
  stockBatteries.filter(battery => battery.toId === toId)

/** The newest first. */
export const allTransfers = ({ transfers }: World) =>
  [...transfers.values()].sort(
    (one, other) => other.addTime.localeCompare(one.addTime) || Number(other.toId) - Number(one.toId),
  )

export const isDriver = ({ recyclingUsers }: World, { userId }: Caller) =>
  recyclingUsers.get(userId)?.battery.sysPlatform === 'SCZX_SJ'

/** A driver's own loads; for everybody else those of the company. */
export const transfersOf = (world: World, caller: Caller) =>
  allTransfers(world).filter(({ driver, shipper, factory }) =>
    isDriver(world, caller)
      ? driver?.carUserId === caller.userId
      : [shipper, factory].some(({ id }) => id === caller.unit?.id),
  )

type About = Pick<Transfer, 'shipper' | 'factory'> & Partial<Transfer>

/** Enters a transfer without lines, with its company's first driver. */
export function addTransfer({ transfers, drivers }: World, about: About) {
  const { toId = nextId(transfers.keys(), 930001), addTime = timeText() } = about
  const transfer: Transfer = {
    toNo: `ZY${addTime.slice(0, 10).replace(/-/g, '')}${toId}`,
    status: transferStates.toShip,
    driver: drivers.find(driver => driver.carRecordId === about.shipper.id),
    carNo: '',
    receiver: '',
    toExceptDate: addTime.slice(0, 10),
    toZyNo: '',
    toRemark: '',
    toWbImg: '',
    lines: [],
    ...about,
    toId,
    addTime,
  }
  transfers.set(toId, transfer)
  return transfer
}

/** Loads one coded battery of a type. */
export function loadBattery(
  world: World,
  { toId, shipper }: Transfer,
  goodsType: string,
  more?: Partial<StockBattery>,
) {
  const { typeId } = typeRows.find(row => row.typeName === goodsType)!
  const goodsModel = modelRows.find(row => row.typeId === typeId)!.modelName
  const { ah, plates, weight } = modelOf(goodsModel as Model)
  const [{ brandId, brandName, brandImgId }] = brandRows
  return addBattery(world, {
    goodsRecordId: shipper.id,
    goodsXsNo: '',
    goodsType,
    goodsBrandName: brandName,
    goodsBrandId: brandId,
    goodsBrandImgId: brandImgId,
    goodsModel,
    goodsWeight: weight,
    goodsAh: ah,
    goodsJb: plates,
    goodsIsDamage: '-1',
    goodsStatus: batteryStatus.onOrder,
    toId,
    ...more,
  })
}

const stockLineOf = ({ stockLines }: World, id: string) => stockLines.find(line => line.goodsId === id)

function addToStock(world: World, id: string, tonnes: Amount) {
  const line = stockLineOf(world, id)
  if (line) line.goodsCanuseWeight = sum(line.goodsCanuseWeight, tonnes).toNumber()
}

/** The tonnes of a stock line that a transfer can take: those left, and those that it holds already. */
export const usableFor = (world: World, id: string, transfer?: Transfer) =>
  sum(
    stockLineOf(world, id)?.goodsCanuseWeight,
    tonnesOf(transfer?.lines.filter(line => line.tgGoodsId === id) ?? []),
  ).toNumber()

/** Gives back the weights and coupons that a transfer holds. */
function giveBack(world: World, { toId, lines }: Transfer) {
  for (const line of lines) addToStock(world, line.tgGoodsId, line.tgGoodsWeight)
  world.couponSpendings = world.couponSpendings.filter(spent => spent.toId !== toId)
}

/** One line as an order names it. */
export type LinePick = Pick<TransferLine, 'tgGoodsId' | 'tgGoodsWeight' | 'tgGoodsPrice'> &
  Partial<Pick<TransferLine, 'tgGoodsCount' | 'hasCashCoupon' | 'warrantList'>>

function takeLine(world: World, transfer: Transfer, pick: LinePick): TransferLine {
  const { toId, shipper, factory, addTime } = transfer
  const { goodsType: type, goodsSaleRecordName, outId } = stockLineOf(world, pick.tgGoodsId)!
  addToStock(world, pick.tgGoodsId, -pick.tgGoodsWeight)
  const lot = obtainedCoupons(world, shipper.id).find(lot => lot.order.outId === outId && lot.type === type)
  if (pick.hasCashCoupon && lot?.usable) {
    const tonnes = smallerOf(lot.usable, pick.tgGoodsWeight).toNumber()
    world.couponSpendings.push({ toId, outId: lot.order.outId, type, tonnes, factoryId: factory.id, addTime })
  }
  return {
    tgGoodsCount: '',
    hasCashCoupon: '',
    warrantList: [],
    ...pick,
    tgGoodsType: type,
    goodsSaleRecordName,
    batteryId: loadBattery(world, transfer, type).goodsId,
  }
}

/**
 * Creates a transfer from stock lines, or with `toId` changes one that still waits for its driver. Gives the transfer;
 * or says why not, and changes nothing.
 */
export function saveTransfer(world: World, about: About, picks: LinePick[]): Transfer | string {
  const stored = about.toId ? world.transfers.get(about.toId) : undefined
  if (about.toId && stored?.shipper.id !== about.shipper.id) return '转运单不存在'
  if (stored && !isTransferIn(stored, 'toShip')) return '转运单已发运，不能修改'
  if (about.factory.platform !== 'HSGC') return '回收工厂不存在'
  if (!picks.length) return '请添加废旧电池'
  for (const { tgGoodsId } of picks) {
    const line = stockLineOf(world, tgGoodsId)
    if (line?.goodsRecordId !== about.shipper.id) return '库存不存在'
    const wanted = tonnesOf(picks.filter(pick => pick.tgGoodsId === tgGoodsId))
    if (wanted > usableFor(world, tgGoodsId, stored)) return `${line.goodsType}可用库存不足`
  }
  if (stored) {
    giveBack(world, stored)
    world.stockBatteries = world.stockBatteries.filter(battery => battery.toId !== stored.toId)
  }
  const transfer = stored ? Object.assign(stored, about) : addTransfer(world, { ...about, toId: undefined })
  transfer.lines = picks.map(pick => takeLine(world, transfer, pick))
  return transfer
}

export function startTransport(world: World, transfer: Transfer, startTime = timeText()) {
  Object.assign(transfer, { status: transferStates.inTransit, startTime })
  for (const battery of loadOf(world, transfer.toId)) battery.goodsStatus = loadStatus.inTransit
}

export function finishTransport(transfer: Transfer, minutes?: number) {
  transfer.status = transferStates.toStore
  transfer.minutes = minutes ?? Math.floor((Date.now() - serverTime(transfer.startTime)) / 60_000)
}

const unload = (battery: StockBattery) =>
  Object.assign(battery, { goodsStatus: batteryStatus.inStock, toId: undefined })

export function voidTransfer(world: World, transfer: Transfer) {
  transfer.status = transferStates.void
  giveBack(world, transfer)
  loadOf(world, transfer.toId).forEach(unload)
}

/** Yuan for each tonne of coupons. */
const couponCash = 120

/** Shares the net weight and the amount among the types by their expected weights; the last takes what rounding left. */
export function settlementLines({ lines }: Transfer, netWeight: number, amount: number): SettlementLine[] {
  const names = [...new Set(lines.map(line => line.tgGoodsType))]
  let [weightLeft, amountLeft] = [exact(netWeight), exact(amount)]
  return names.map((tgGoodsType, at) => {
    const own = lines.filter(line => line.tgGoodsType === tgGoodsType)
    const share = exact(tonnesOf(own)).div(tonnesOf(lines) || 1)
    const isLast = at === names.length - 1
    const weight = isLast ? weightLeft : share.times(netWeight).round(5)
    const price = isLast ? amountLeft : share.times(amount).round(2)
    weightLeft = weightLeft.minus(weight)
    amountLeft = amountLeft.minus(price)
    return {
      tgGoodsType,
      tgGoodsWeight: weight.toNumber(),
      tgActuleCount: sum(...own.map(line => line.tgGoodsCount)).toNumber(),
      tgWaterWeight: 0,
      tgGoodsActulePrice: netWeight ? Number(fixed(exact(amount).div(netWeight))) : 0,
      tgTotalPrice: price.toNumber(),
      tgCouponPrice: 0,
    }
  })
}

/**
 * The factory takes a load in: the batteries and the net weight become its stock, and the coupons are cashed.
 *
 * @param goodsIds the scanned batteries, also those of no order; the load's others go back to the shipper
 */
export function settleTransfer(
  world: World,
  transfer: Transfer,
  figures: Pick<Settlement, 'grossWeight' | 'netWeight' | 'amount'>,
  goodsIds?: string[],
) {
  const { toId, shipper, factory } = transfer
  const load = loadOf(world, toId)
  const stored = goodsIds ? world.stockBatteries.filter(battery => goodsIds.includes(battery.goodsId)) : load
  load.forEach(unload)
  for (const battery of stored)
    Object.assign(battery, { goodsStatus: loadStatus.stored, goodsRecordId: factory.id, toId })

  const lines = settlementLines(transfer, figures.netWeight, figures.amount)
  for (const line of lines) {
    const { tgGoodsType: goodsType, tgGoodsWeight: goodsCanuseWeight } = line
    addStockLine(world, { goodsRecordId: factory.id, goodsType, goodsCanuseWeight, goodsSaleRecordName: shipper.name })
    const spendings = world.couponSpendings.filter(spent => spent.toId === toId && spent.type === goodsType)
    for (const spent of spendings) spent.cash = exact(spent.tonnes).times(couponCash).toNumber()
    line.tgCouponPrice = sum(...spendings.map(spent => spent.cash)).toNumber()
  }
  Object.assign(transfer, { status: transferStates.done, settlement: { ...figures, time: timeText(), lines } })
}
