/*
 * Takes transfer orders through their life: shipping, arrival, storing and settlement, or
 * cancelling. Reading and changing are the two wrappers that find the transfer and shape the
 * reply; a change also needs a signed-in caller. The change handlers check who is asking and what
 * state the transfer is in, then leave the work to the shared transfer functions. Transfers and
 * drivers live in the world, where start puts them once, and the lists and summaries are computed
 * from there.
 */
import { isFigure } from '../../oldBatteries/fields'
import { ownPriceRows } from '../../oldBatteries/prices'
import { transferLines, transferRecord, transferRow } from '../../oldBatteries/transferReplies'
import {
  allTransfers,
  finishTransport,
  isDriver,
  isTransferIn,
  loadOf,
  settleTransfer,
  startTransport,
  tonnesOf,
  transfersOf,
  voidTransfer,
  type Transfer,
} from '../../oldBatteries/transfers'
import { addSampleTransfers, driverUserId, sampleDrivers, sampleTransfers } from '../../oldBatteries/transferSamples'
import { companies, makeRecyclingUser, signedIn, unitOf, type Caller } from '../../oldBatteries/units'
import { cutPage, no, ok, type Area, type Handler, type World } from '../../practice'

type Fields = Record<string, string>

const wrongState = '转运单状态已变更，请刷新后查看'
const notYours = '无权操作该转运单'

/** Whoever has an order's id may read it: other areas open it for users without a recycling account. */
const reading =
  (answer: (transfer: Transfer, world: World) => unknown): Handler =>
  ({ fields }, world) => {
    const transfer = world.transfers.get(fields.toId)
    return transfer ? ok(answer(transfer, world)) : no('转运单不存在')
  }

/** `change` gives its refusal, or nothing. */
const changing = (change: (transfer: Transfer, fields: Fields, world: World, caller: Caller) => string | void) =>
  signedIn((fields, world, caller) => {
    // An unknown id is refused before change is called, so the handlers can rely on having a
    // transfer. A handler has to finish its checks before it alters something, since a returned
    // text does not undo earlier changes.
    const transfer = world.transfers.get(fields.toId)
    const problem = transfer ? change(transfer, fields, world, caller) : '转运单不存在'
    return problem ? no(problem) : ok()
  })

/**
 * Type 1 cancels and belongs to the shipper; types 2 and 3 start and finish the transport and
 * belong to the assigned driver.
 */
const move = changing((transfer, { type, operationId }, world, caller) => {
  if (!operationId) return '操作人不能为空'
  if (type === '1') {
    // The driver's account is built on the provider's company and so carries the same unit id.
    // Comparing units alone would let a driver cancel the shipper's order, which is why drivers
    // are ruled out first.
    if (isDriver(world, caller) || caller.unit?.id !== transfer.shipper.id) return notYours
    return isTransferIn(transfer, 'toStore') ? voidTransfer(world, transfer) : wrongState
  }
  if (type !== '2' && type !== '3') return '操作类型不正确'
  // Compares the user and not the unit, so another driver of the same company is refused, as is
  // everyone while no driver is assigned.
  if (transfer.driver?.carUserId !== caller.userId) return notYours
  // The steps must follow in order: type 2 needs toShip and type 3 needs inTransit. Sending the
  // same step twice fails here if the first one moved the state on.
  if (!isTransferIn(transfer, type === '2' ? 'toShip' : 'inTransit')) return wrongState
  return type === '2' ? startTransport(world, transfer) : finishTransport(transfer)
})

/**
 * Only the receiving factory may store, and only while the transfer waits for it. Nothing is
 * returned at the end, which changing turns into a plain success.
 */
const store = changing((transfer, fields, world, { unit }) => {
  if (unit?.id !== transfer.factory.id) return notYours
  if (!isTransferIn(transfer, 'toStore')) return wrongState
  const typed = [fields.toTotalCarWeight, fields.toTotalActualWeight, fields.toTotalActualPrice]
  if (!typed.every(isFigure)) return '重量或结算金额不正确'
  if (fields.type !== '1' && fields.type !== '2') return '入库方式不正确'
  // Type 2 brings the ids that were scanned. For type 1 the list stays undefined, which skips the
  // check of ids and tells settleTransfer that none were named.
  const goodsIds = fields.type === '2' ? (fields.goodsArray ?? '').split(',') : undefined
  // The default makes a battery on no transfer count as belonging to this one, so it is accepted.
  // One that is on another transfer, or whose id is unknown, makes the whole request fail.
  const fits = (id: string) =>
    world.stockBatteries.some(({ goodsId, toId = transfer.toId }) => goodsId === id && toId === transfer.toId)
  if (goodsIds && !goodsIds.every(fits)) return '扫码的电池不正确'
  // Depends on the order of the three fields in typed: gross weight, net weight, amount.
  const [grossWeight, netWeight, amount] = typed.map(Number)
  settleTransfer(world, transfer, { grossWeight, netWeight, amount }, goodsIds)
})

/**
 * Types come from the order's lines and counts from the single batteries loaded, so a type that
 * travels only in bulk is listed with 0.
 */
const typeCounts = reading(({ toId, lines }, world) =>
  [...new Set(lines.map(line => line.tgGoodsType))].map(tgGoodsType => ({
    tgGoodsType,
    goodsNum: loadOf(world, toId).filter(battery => battery.goodsType === tgGoodsType).length,
  })),
)

/**
 * Shows only the drivers of the caller's own unit, narrowed to one if carId is filled. Despite its
 * name, totalTransferTime is a number of trips: the driver's transfers that have a start time.
 */
const driverList = signedIn(({ carId }, world, { unit }) =>
  ok(
    world.drivers
      .filter(driver => driver.carRecordId === unit?.id && (!carId || driver.carId === carId))
      .map(driver => ({
        ...driver,
        totalTransferTime: allTransfers(world).filter(it => it.driver?.carId === driver.carId && it.startTime).length,
      })),
  ),
)

/**
 * Works without a signed-in caller and takes the factory from the request. The count and the
 * tonnes cover only transfers waiting to be stored there: two waiting with 4 and 6 tonnes give 2
 * and 10.
 */
const factorySummary: Handler = ({ fields: { recordId } }, world) => {
  if (!unitOf(world, recordId)) return no('单位不存在')
  const waiting = allTransfers(world).filter(it => it.factory.id === recordId && isTransferIn(it, 'toStore'))
  const totalWeight = tonnesOf(waiting.flatMap(transfer => transfer.lines))
  return ok({ num: waiting.length, totalWeight, priceList: ownPriceRows(world, recordId) })
}

const pages = '/recycle/pages/transAcc'
const detail = (name: keyof typeof sampleTransfers) => `${pages}/transAccDet?toId=${sampleTransfers[name]}`

export default {
  title: '旧电转运',
  after: ['oldBatteries'],
  // The driver's unit is a copy of the provider's with another platform and the first sample
  // driver as contact, so the provider's own record stays as it is. The provider must already be
  // in the world.
  accounts(world) {
    const [{ carDriverName: contact, carDriverMobile: mobile }] = sampleDrivers()
    const company = { ...unitOf(world, companies.provider)!, platform: 'SCZX_SJ', contact, mobile }
    return [{ ...makeRecyclingUser(driverUserId, company), account: 'driver', note: '服务商骏途的运输司机' }]
  },
  start(world) {
    // An existing transfers map marks a world that is already filled; going on would replace it
    // and lose the orders made so far.
    if (world.transfers) return
    world.transfers = new Map()
    world.drivers = sampleDrivers()
    addSampleTransfers(world)
  },
  endpoints: {
    'battery orderAppService/getOrderList': signedIn((fields, world, caller) => {
      // The status is compared as text because fields arrive as text. A blank one keeps the
      // caller's whole list.
      const own = transfersOf(world, caller).filter(it => !fields.toStatsu || String(it.status) === fields.toStatsu)
      return ok(cutPage(own, fields).map(transferRow))
    }),
    'battery orderAppService/getOrderInfo': reading(transferRecord),
    'battery orderAppService/getOrderInfoGoods': reading((transfer, world) => transferLines(world, transfer)),
    'battery orderAppService/getOrderInfoGoodsType': typeCounts,
    'battery orderAppService/getOrderGoodsInfo2': reading(({ settlement }) => settlement?.lines ?? []),
    'battery orderAppService/updateOrderStatus': move,
    'battery orderAppService/affirmTransferOrder': store,
    'battery orderAppService/getDriverList': driverList,
    'battery BaseRecordInfoService/queryRecyclingFactoryTransferOrderNum': factorySummary,
  },
  // A function and not a plain list, because the last link hands over the record of the settled
  // sample, which must be read from the filled world.
  links: world => [
    { text: '转运单：发货方', as: 'provider', page: `${pages}/transAcc` },
    { text: '转运单：司机', as: 'driver', page: `${pages}/transAcc` },
    { text: '转运单：工厂', as: 'plant', page: `${pages}/transAcc` },
    { text: '转运单详情：待入库', as: 'provider', page: detail('toStore') },
    { text: '转运单详情：司机', as: 'driver', page: detail('inTransit') },
    { text: '转运单详情：已结算', as: 'provider', page: detail('done') },
    { text: '转运单详情：电子券', as: 'transferPoint', page: detail('couponsCashed') },
    { text: '转运单详情：外部工厂，业务经理', as: 'manager', page: `${detail('toOutsideFactory')}&ywjl=1` },
    { text: '整单确认入库', as: 'plant', page: `${pages}/confirmStorage?toId=${sampleTransfers.toStore}&num=5` },
    {
      text: '已接收转运单',
      as: 'plant',
      page: `${pages}/subTransAcc?ActualWeight=9.85&Price=91112.50`,
      handOver: { confirmStorageList: transferRecord(world.transfers.get(sampleTransfers.done)!) },
    },
  ],
} satisfies Area
