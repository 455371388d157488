import type { Change } from '@/common/records/action'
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
import { sessionUser } from '@/common/session/current'
import { neededUserId } from '@/common/session/current'
import { sameBarcode } from '@/common/trade/batteryCode'
import {
  grantStates,
  type GrouponCheckResult,
  type GrouponGrantStatus,
  type GrouponListPage,
  type GrouponOrder,
  type GrouponVerifyResult,
} from './records'

interface DyAppReply<Data> {
  result?: string
  message?: string
  data?: Maybe<Data>
}

/**
 * These services refuse with status 200 too, and say so in `result`.
 *
 * @param unsaid what a reply without a `result` means
 */
async function callDyApp<Data>(name: string, fields: Fields, unsaid = ''): Promise<BackendReply<Data>> {
  const reply = await requests.recycling<DyAppReply<Data>>(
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

export async function readOrders(type: GrouponGrantStatus, curPage: number) {
  const page = dataOf(await callDyApp<GrouponListPage>('queryGrouponList', { curPage, type }, 'success')) ?? {}
  return { ...page, list: listIn(page.list) }
}

export const readOrder = async (dyGrouponOrderId: string) =>
  dataOf(await callDyApp<GrouponOrder>('queryGrouponDetail', { dyGrouponOrderId }))

/** @param voucher the text of its QR code as `shortUrl`, or its code typed by hand */
export async function checkVoucher(voucher: { shortUrl: string } | { dyGrouponCode: string }) {
  const reply = await callDyApp<GrouponCheckResult>('checkDyGrouponCode', voucher)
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
  dataOf(await callDyApp('checkBatteryCode', { batteryCode, goodsSku: goods.goods_sku }))
  return goods
}

/** A new order is pending, but an old one may have been paid or refused since. */
async function findOrder(dyGrouponCode: string, batteryCode: string) {
  for (const { status } of grantStates) {
    let [page, received, total] = [0, 0, 1]
    while (received < total) {
      const { list, totalCount } = await readOrders(status, ++page)
      const order = list.find(
        one => sameCode(one.dyGrouponCode, dyGrouponCode) && sameBarcode(one.batteryCode, batteryCode),
      )
      if (order) return order
      received += list.length
      total = list.length ? Number(totalCount) : 0
    }
  }
}

export interface Redemption {
  voucher: GrouponCheckResult
  batteryCode: string
  goods: BatteryGoods
  carImgId: string
  batteryImgId: string
}

/** @param found takes the order when a look-up has shown it */
export function verify(
  { voucher, batteryCode, goods, ...photos }: Redemption,
  found: (order: GrouponOrder) => void,
): Change<GrouponVerifyResult> {
  const dyGrouponCode = String(voucher.json.order_id)
  return {
    // A voucher can be redeemed once: with other photos it is still the same redemption.
    key: ['verify', dyGrouponCode, batteryCode],
    send: () =>
      callDyApp('verify', {
        userId: neededUserId(),
        dyGrouponCode,
        batteryCode,
        goodsSku: goods.goods_sku,
        ...photos,
        verificationAmount: voucher.amount,
        paramJson: JSON.stringify(voucher.json),
      }),
    async isDone() {
      const order = await findOrder(dyGrouponCode, batteryCode)
      if (order) found(order)
      return Boolean(order)
    },
  }
}
