import { withQuery } from '@/app/registry'
import { orderList } from '../confirm/result'
import type { Change } from '@/common/records/action'
import { requests } from '@/common/requests/backend'
import { needed } from '@/common/requests/failure'
import { dataOf } from '@/common/requests/reply'
import { buyerDealerId, ownDealerId } from '../cart/buyer'
import type { PreOrderLine } from '../confirm/calls'
import type { OrderEntries } from '../confirm/rules'
import { actingIds } from '../orders/acting'
import { readOrders } from '../orders/calls'
import { newOrder } from '../orders/newOrders'
import type { PlacedOrder } from '../orders/records'

/** The goods of a battery. It goes back with the order, with all the fields that are not named here. */
export type BatteryGoods = Pick<PreOrderLine, 'goodsSku' | 'goodsName' | 'goodsBrand' | 'zdsPrice'>

export interface ScannedLine extends BatteryGoods {
  barcodes: string[]
  distName: string
  distId: string
  userType: 'ZDS'
}

/** Refused when the seller can't hand this battery to the buyer. */
export const readBatteryGoods = async (barcode: string, sfaUserId: string | number) =>
  dataOf(await requests.sfa<BatteryGoods>('actOrder/addBarcodeGoods', { barcode, sfaUserId, supperId: ownDealerId() }))

/**
 * Makes an order that is delivered from the start. `found` gives one whose answer was lost.
 *
 * @param tried keeps the first battery of each try: the next one may go out without it
 */
export function submitScannedOrder(lines: ScannedLine[], { deliverId, remark }: OrderEntries, tried: string[]) {
  const codes = lines.flatMap(({ barcodes }) => barcodes)

  /** Of all that the seller delivers meanwhile, only this order and its earlier tries hold these batteries. */
  async function readDelivered() {
    const owner = { supperId: needed(ownDealerId()) }
    const batteries = [...new Set([codes[0], ...tried])]
    const found = await Promise.all(batteries.map(code => readOrders(owner, { orderKeyWord: code, orderStatus: '' })))
    return [...new Map(found.flat().map(order => [String(order.orderId), order])).values()]
  }

  const { record, found } = newOrder({
    name: `scanned order for ${buyerDealerId()}`,
    listedOn: withQuery(orderList, { home: 'ps' }),
    readList: readDelivered,
    pieces: codes.length,
  })
  const change: Change<PlacedOrder> = {
    record,
    send() {
      tried.push(codes[0])
      return requests.sfa<PlacedOrder>('actOrder/affirmOrder', {
        dealerId: needed(buyerDealerId()),
        addrId: deliverId,
        orderRemark: remark,
        supperId: needed(ownDealerId()),
        goodsArray: JSON.stringify(
          lines.map(line => ({ ...line, goodsCount: line.barcodes.length, barcodes: line.barcodes.join(',') })),
        ),
        actId: 0,
        visitId: '',
        orderType: '',
        type: 1,
        ...actingIds(),
      })
    },
    maybeDone: '网络异常，订单可能已提交，请先到配送订单查看',
  }
  return { change, found: () => found().at(0) }
}
