/*
 * Fills a practice world with transfers at different stages, dated back from the present. Each is
 * entered with its lines and batteries, then moved on by the helpers that start, finish and settle
 * a transport. The units, stock lines and drivers must be in the world first, because they are
 * looked up while a transfer is entered. Battery ids count up in the order of entry, and the scan
 * samples rely on that order.
 */
import { exact } from '@/common/values/numbers'
import { hoursAgo, type World } from '../practice'
import { types } from './catalogue'
import { photos } from './pictures'
import { batteryCode, batteryStatus } from './stock'
import {
  addTransfer,
  finishTransport,
  loadBattery,
  loadOf,
  loadStatus,
  settlementLines,
  startTransport,
  transferStates,
  type Driver,
  type Settlement,
  type Transfer,
  type TransferLine,
} from './transfers'
import { companies, unitOf } from './units'

/**
 * The last three are not states: `couponsCashed` and `toOutsideFactory` end as done, `couponsHeld`
 * stays at `toShip`.
 */
export const sampleTransfers = {
  toStore: '930001',
  toShip: '930002',
  inTransit: '930003',
  done: '930004',
  void: '930005',
  couponsCashed: '930006',
  couponsHeld: '930007',
  toOutsideFactory: '930008',
}

/** What a factory hand can scan for the transfer that waits for storage. */
export const sampleLoad = {
  pallet: 'T2500000031',
  onPallet: ['940001', '940002'],
  singles: ['940003', '940004', '940005'],
  /** Of the transfer that is on the road. */
  otherPallet: 'T2500000032',
  onOtherOrder: '940008',
  onNoOrder: '950008',
}

export const driverUserId = '100805'

/**
 * The order matters: `addTransfer` takes the first driver whose `carRecordId` is the shipper's id,
 * so the provider's loads go to the one with `driverUserId`.
 */
export const sampleDrivers = (): Driver[] =>
  [
    [driverUserId, companies.provider, '陈大勇', '13800000077', '武汉骏途蓄电池服务有限公司车队', '鄂A·6K218'],
    ['', companies.provider, '欧阳长顺', '13800000078', '湖北安捷危险品运输有限公司', '鄂A·9T507'],
    ['', companies.transferPoint, '赵铁柱', '13800000079', '石家庄鑫运车队', '冀A·3H660'],
  ].map(([carUserId, carRecordId, carDriverName, carDriverMobile, carDept, carNo], at) => ({
    carId: String(970001 + at),
    carUserId,
    carRecordId,
    carDriverName,
    carDriverMobile,
    carDept,
    carNo,
    carImgId: '',
  }))

/**
 * The same number gives the same card: two lines with `card(2)` share id 880102.
 */
const card = (number: number) => ({
  warranty_id: String(880100 + number),
  warranty_no: `ZB260300${number}`,
  warranty_time: hoursAgo(24 * (20 + number)),
  reward_price: 8,
})

type SampleLine = [type: string, tonnes: number, more?: Partial<TransferLine>]

/** They hold their weight beside what the stock lines have left. */
export function addSampleTransfers(world: World) {
  const { above80, below80, eBike } = types
  // Below the ids that intakes count on from.
  let batteryId = 940000

  // Rows of one type share the shipper's first stock line of that type, whose weight is not
  // lowered. A row of 4.5 tonnes gets a count of 225 and a price of 41625. The first three calls
  // use up ids 940001 to 940008, which `sampleLoad` names, so a new call belongs after them.
  function add(toId: string, hours: number, rows: SampleLine[], about: Partial<Transfer> = {}) {
    const { shipper = unitOf(world, companies.provider)!, factory = unitOf(world, companies.plant)! } = about
    const addTime = hoursAgo(hours)
    const transfer = addTransfer(world, { toId, addTime, shipper, factory, receiver: shipper.contact, ...about })
    transfer.lines = rows.map(([type, tonnes, more]) => {
      const stock = world.stockLines.find(line => line.goodsRecordId === shipper.id && line.goodsType === type)!
      const goodsId = String(++batteryId)
      loadBattery(world, transfer, type, { goodsId, goodsHsNo: batteryCode(goodsId), goodsReceiverTime: addTime })
      return {
        tgGoodsId: stock.goodsId,
        tgGoodsType: type,
        tgGoodsWeight: tonnes,
        tgGoodsCount: Math.round(tonnes * 50),
        tgGoodsPrice: exact(tonnes).times(9250).toNumber(),
        goodsSaleRecordName: stock.goodsSaleRecordName,
        hasCashCoupon: '',
        warrantList: [],
        batteryId: goodsId,
        ...more,
      }
    })
    return transfer
  }

  // Starting must come first, since each step overwrites the status.
  function deliver(transfer: Transfer, hours: number) {
    startTransport(world, transfer, hoursAgo(hours))
    finishTransport(transfer, 275)
  }

  // Unlike `settleTransfer`, this adds no stock line for the factory and cashes no coupons. The
  // load starts five hours before the settlement and takes 275 minutes, so it arrives 25 minutes
  // ahead of it.
  function settle(transfer: Transfer, hours: number, netWeight: number, more: Partial<Settlement> = {}) {
    deliver(transfer, hours + 5)
    const amount = exact(netWeight).times(9250).toNumber()
    // With 6 and 4 tonnes expected and 9.85 net, the types get 5.91 and 3.94.
    const lines = settlementLines(transfer, netWeight, amount).map(line => ({ ...line, tgWaterWeight: 1.5 }))
    const grossWeight = exact(netWeight).plus(8.2).toNumber()
    transfer.status = transferStates.done
    transfer.settlement = { time: hoursAgo(hours), grossWeight, netWeight, amount, lines, ...more }
    for (const battery of loadOf(world, transfer.toId))
      Object.assign(battery, { goodsStatus: loadStatus.stored, goodsRecordId: transfer.factory.id })
    // The settlement holds this same array, so a caller can still change its lines.
    return lines
  }

  const ids = sampleTransfers
  const elsewhere = { goodsSaleRecordName: '硚口区利民废旧电池回收网点' }
  const waiting: SampleLine[] = [
    [above80, 4.5, { warrantList: [card(1), card(2)] }],
    [above80, 2.25, { ...elsewhere, warrantList: [card(2), card(3)] }],
    [below80, 3.1],
    [below80, 1.6, elsewhere],
    [eBike, 1.2],
  ]
  deliver(add(ids.toStore, 30, waiting, { toRemark: '到厂后请走 2 号地磅' }), 8)
  add(ids.toShip, 3, [
    [above80, 3.2],
    [below80, 1.85],
  ])
  startTransport(world, add(ids.inTransit, 6, [[above80, 6.125]]), hoursAgo(2.5))
  // Pallet numbers can only be set once the batteries above exist.
  for (const battery of world.stockBatteries) {
    if (sampleLoad.onPallet.includes(battery.goodsId)) battery.goodsTpNo = sampleLoad.pallet
    if (battery.goodsId === sampleLoad.onOtherOrder) battery.goodsTpNo = sampleLoad.otherPallet
  }

  // 36 days back is in an earlier month whatever today's date, so `monthAmounts` leaves it out of
  // the current one.
  const stored = add(ids.done, 24 * 36, [
    [above80, 6],
    [below80, 4],
  ])
  settle(stored, 24 * 35, 9.85, { allowance: 300, fines: 120, edhk: 5000 })

  const voided = add(ids.void, 24 * 12, [[eBike, 0.5]])
  deliver(voided, 24 * 12 - 2)
  voided.status = transferStates.void
  // Its battery has long been sold another way.
  for (const battery of loadOf(world, ids.void))
    Object.assign(battery, { goodsStatus: batteryStatus.gone, toId: undefined })

  const shipper = unitOf(world, companies.transferPoint)!
  const withCoupons: SampleLine[] = [
    [above80, 0.625, { hasCashCoupon: 1 }],
    [below80, 7.5],
  ]
  // `settlementLines` leaves the coupon cash at 0. Its first line is the type entered first, here
  // the one with the coupon: 0.625 tonnes at 120 make 75.
  settle(add(ids.couponsCashed, 24 * 5, withCoupons, { shipper }), 24 * 4, 8.1, { edhk: 0 })[0].tgCouponPrice = 75
  add(ids.couponsHeld, 24, [[below80, 0.2, { hasCashCoupon: 1 }]], { shipper })

  const factory = unitOf(world, companies.otherPlant)!
  // The empty `receiver` replaces the shipper's contact, as `add` spreads these fields last.
  const slips = { factory, receiver: '', toWbImg: `${photos.voucher},${photos.stacked}` }
  settle(add(ids.toOutsideFactory, 24 * 66, [[above80, 7.4]], slips), 24 * 65, 7.32)
}
