/*
 * Shapes stored transfers into the flat rows that replies carry, and changes nothing in the world.
 * The short row is the base of the full record, while the battery lines are built apart because
 * they need the world's stock. Expected figures come from the lines, actual ones from the
 * settlement.
 */
import { sum } from '@/common/values/numbers'
import type { World } from '../practice'
import { factoryKind, isTransferIn, tonnesOf, usableFor, yuanOf, type Transfer } from './transfers'
import { addressOf } from './units'

/**
 * An empty `carNo`, the default in `addTransfer`, must fall through to the driver's, hence `||`.
 * The settlement's figures use `??`, so a real 0 stays 0 and only a missing one turns into empty
 * text.
 */
export const transferRow = ({ shipper, factory, driver, lines, settlement, ...transfer }: Transfer) => ({
  toId: transfer.toId,
  toNo: transfer.toNo,
  toStatsu: transfer.status,
  toAddTime: transfer.addTime,
  toRecycleName: shipper.name,
  toRecycleAddress: addressOf(shipper),
  toFactoryName: factory.name,
  toFactoryAddress: addressOf(factory),
  toTransportDriverName: driver?.carDriverName ?? '',
  toTransportDriverNo: transfer.carNo || driver?.carNo || '',
  toTotalWeight: tonnesOf(lines),
  toTotalPrice: yuanOf(lines),
  toTotalActualWeight: settlement?.netWeight ?? '',
  toTotalActualPrice: settlement?.amount ?? '',
  toTransportDeliverStartTime: transfer.startTime ?? '',
  toTransportDeliverLength: transfer.minutes ?? '',
})

export function transferRecord(transfer: Transfer) {
  const { shipper, factory, settlement } = transfer
  const cash = sum(...(settlement?.lines ?? []).map(line => line.tgCouponPrice))
  // Coupon cash of 75 gives 37.5 in each field; a half of 0 gives null below.
  const half = cash.div(2).toNumber()
  return {
    ...transferRow(transfer),
    toExceptDate: transfer.toExceptDate,
    recordEnterpriseProperties: factoryKind(factory),
    toWbImg: transfer.toWbImg,
    toReceiverName: transfer.receiver,
    toRemark: transfer.toRemark,
    toZyNo: transfer.toZyNo,
    toFactoryId: factory.id,
    toFactoryMobile: factory.mobile,
    toRecycleMobile: shipper.mobile,
    toAllowance: settlement?.allowance,
    toFines: settlement?.fines,
    edhk: settlement?.edhk,
    newCashCouponZyd: half ? { usedPriceZyd: half, usedPriceFws: half } : null,
  }
}

/**
 * `usableFor` adds what this transfer holds to what is left in stock, so lines of 4.5 and 2.25
 * tonnes from one stock line both show the remainder plus 6.75.
 */
export const transferLines = (world: World, transfer: Transfer) =>
  transfer.lines.map(({ batteryId, ...line }) => {
    const battery = world.stockBatteries.find(({ goodsId }) => goodsId === batteryId)
    return {
      ...line,
      goodsCanuseWeight: usableFor(world, line.tgGoodsId, transfer),
      tgGoodsNo: battery?.goodsHsNo,
      tgGoodsBrand: battery?.goodsBrandName,
      tgGoodsModel: battery?.goodsModel,
      goodsBrandImgId: battery?.goodsBrandImgId,
    }
  })

/** A transfer among a manager's orders, without the month's totals. */
export const managerRow = (transfer: Transfer) => ({
  orderType: 'TRANS',
  outId: transfer.toId,
  outNo: transfer.toNo,
  outStatus: transfer.status,
  outAddTime: transfer.addTime,
  outAddMonth: transfer.addTime.slice(0, 7),
  outRecycleName: transfer.shipper.name,
  outRecycleType: transfer.shipper.platform,
  outRecycleNetworkName: transfer.factory.name,
  outRecycleNetworkType: transfer.factory.platform,
  outPurchaseType: '1',
  outTotalWeight: tonnesOf(transfer.lines),
  outTotalActualWeight: transfer.settlement?.netWeight ?? '',
  receivingOrderStatus: '',
  sfaUserId: transfer.shipper.sfaUserId ?? '',
})

/** What the transfers of a month add to its settled and unsettled amounts. */
export function monthAmounts(transfers: Transfer[], month: string) {
  // The month of entry decides, even where the settlement falls in a later one.
  const own = transfers.filter(transfer => transfer.addTime.startsWith(month))
  // Whatever is neither done nor void counts with its expected prices.
  const open = own.filter(transfer => !isTransferIn(transfer, 'done', 'void'))
  return {
    settled: sum(...own.map(transfer => transfer.settlement?.amount)),
    open: yuanOf(open.flatMap(transfer => transfer.lines)),
  }
}
