import type { Change } from '@/common/records/action'
import { changedRecord } from '@/common/records/recordChange'
import { patient, requests, type Fields } from '@/common/requests/backend'
import { readBatteryGoods, type BatteryGoods } from '@/common/trade/batteryGoods'
import { isSet, sameCode } from '@/common/values/codes'
import {
  accepted,
  brokenText,
  dataOf,
  listIn,
  payloadOf,
  Refusal,
  type BackendReply,
  type Maybe,
} from '@/common/requests/reply'
import { neededUserId, sessionUser } from '@/common/session/current'
import { sameBarcode } from '@/common/trade/batteryCode'
import {
  type GroupBuyVoucher,
  type GrantStatus,
  type OrderPage,
  type RedeemedOrder,
  type RedemptionResult,
} from './records'

interface GroupBuyReply<Data> {
  result?: string
  message?: string
  data?: Maybe<Data>
}

/**
 * These services refuse with status 200 too, and say so in `result`.
 *
 * @param unsaid what a reply without a `result` means
 */
async function callGroupBuy<Data>(name: string, fields: Fields, unsaid = ''): Promise<BackendReply<Data>> {
  const reply = await requests.recycling<GroupBuyReply<Data>>(
    `dyApp/${name}`,
    {
      userId: sessionUser()?.userId,
      ...fields,
    },
    patient,
  )
  if (!accepted(reply)) return { ...reply, data: undefined }
  const { result, message, data } = payloadOf(reply) ?? {}
  return { status: (result || unsaid) === 'success' ? 200 : 500, message, data }
}

export async function readOrders(type: GrantStatus, curPage: number) {
  const page = dataOf(await callGroupBuy<OrderPage>('queryGrouponList', { curPage, type }, 'success')) ?? {}
  return { ...page, list: listIn(page.list) }
}

export const readOrder = async (orderId: string) =>
  dataOf(await callGroupBuy<RedeemedOrder>('queryGrouponDetail', { dyGrouponOrderId: orderId }))

/** @param voucher the text of its QR code as `shortUrl`, or its code typed by hand */
export async function checkVoucher(voucher: { shortUrl: string } | { dyGrouponCode: string }) {
  const reply = await callGroupBuy<GroupBuyVoucher>('checkDyGrouponCode', voucher)
  const found = dataOf(reply)
  // Without its code a voucher can't be redeemed.
  if (!isSet(found?.json?.order_id)) throw new Refusal(reply, brokenText)
  return found!
}

export async function readGoods(barcode: string) {
  const goods = await readBatteryGoods(barcode).catch(error => {
    throw error instanceof Refusal ? new Refusal(error.reply, '获取电池信息失败') : error
  })
  if (!goods) throw new Refusal({ status: -1 }, '未查询到该条码信息！')
  return goods
}

/** Gives the goods of a battery for which a voucher can be redeemed. */
export async function checkBatteryCode(batteryCode: string) {
  const goods = await readGoods(batteryCode)
  dataOf(await callGroupBuy('checkBatteryCode', { batteryCode, goodsSku: goods.goods_sku }))
  return goods
}

interface Redemption {
  voucher: GroupBuyVoucher
  batteryCode: string
  goods: BatteryGoods
  carImgId: string
  batteryImgId: string
}

/** @param found takes the order when a look-up has shown it */
export function redeemVoucher(
  { voucher, batteryCode, goods, ...photos }: Redemption,
  found: (order: RedeemedOrder) => void,
): Change<RedemptionResult> {
  const voucherCode = String(voucher.json.order_id)
  return {
    record: changedRecord({
      name: `group-buy voucher ${voucherCode}`,
      entered: { batteryCode, ...photos },
      // A new order is pending, and stands on the first page.
      async read() {
        const { list } = await readOrders(2, 1)
        const order = list.find(one => sameCode(one.dyGrouponCode, voucherCode))
        if (order) found(order)
        return { battery: order?.batteryCode ?? '' }
      },
      isDone: ({ battery }) => sameBarcode(battery, batteryCode),
    }),
    maybeDone: '网络异常，请在“抖音团购券核销”查看是否已核销',
    send: () =>
      callGroupBuy<RedemptionResult>('verify', {
        userId: neededUserId(),
        dyGrouponCode: voucherCode,
        batteryCode,
        goodsSku: goods.goods_sku,
        ...photos,
        verificationAmount: voucher.amount,
        paramJson: JSON.stringify(voucher.json),
      }),
  }
}
