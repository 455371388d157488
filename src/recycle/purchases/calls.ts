import { requests } from '@/common/backend'
import { isSet, splitCodes } from '@/common/codes'
import { sum } from '@/common/numbers'
import { unlessRefused } from '@/common/quietly'
import { dataOf, listIn, type Maybe } from '@/common/reply'
import type { Figure } from '../orders/records'

export interface PurchaseLine {
  goodsName?: string
  goodsSku?: string
  goodsBrand?: string
  goodsModel?: string
  goodsCount?: Figure
  sendCount?: Figure
}

/** An order of new batteries, against which old ones are handed in. */
export interface Purchase {
  orderNo?: string
  orderGoods: PurchaseLine[]
}

interface PurchaseReply {
  order?: Maybe<{ orderNo?: string }>
  orderGoods?: Maybe<PurchaseLine[]>
}

async function readPurchase(orderId: string): Promise<Purchase | undefined> {
  const data = dataOf(await requests.doPostSfa<PurchaseReply>('/order/orderInfo', { orderId }))
  return data && { orderNo: (data.order || undefined)?.orderNo, orderGoods: listIn(data.orderGoods) }
}

/** The purchases of these ids, joined by ",", with their sums. One that the backend won't give is left out. */
export async function getPurchOrder(ids: Figure | undefined) {
  const each = [...new Set(splitCodes(ids).filter(isSet))]
  const purchOrderGoods = (await Promise.all(each.map(id => unlessRefused(readPurchase(id))))).flatMap(one => one ?? [])
  const goods = purchOrderGoods.flatMap(purchase => purchase.orderGoods)
  return {
    purchOrderGoods,
    purchTotalCount: sum(...goods.map(line => line.goodsCount)).toNumber(),
    purchSendCount: sum(...goods.map(line => line.sendCount)).toNumber(),
  }
}
