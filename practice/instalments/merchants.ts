import { isOneOf } from '@/common/values/codes'
import { serverTime } from '@/common/values/dates'
import { batchOf, cardBattery } from '../cards/cards'
import { labelled } from '../cloud/goods'
import { daysAgo, lately, timeText, type World } from '../practice'
import { codeOf, goodsOfCode, skus } from '../sales/goods'
import { userByAccount } from '../users'

/** A battery that was sold in instalments, in the names of the recycling backend. */
export interface SoldOrder {
  orderId: string
  orderNo: string
  /** 0 waits for payment, 2 is cancelled, 3 and 4 are paid. */
  orderStatus: string
  goodsBarCode: string
  sku: string
  goodsName: string
  /** Whose merchant account gets the money, and the shop that the battery leaves. */
  userId: string
  userRecordName: string
  userRecordNo: string
  ckUserId: string
  ckUserRecordName: string
  ckUserRecordNo: string
  orderAmount: string
  payAmount: string
  periodizationCount: string
  interestRate: string
  businessAmount: string
  isSubsidy: number
  orderTime: string
  createTime: string
  payTime: string
  payUrl: string
}

/** A shop that sells on its provider's account. */
interface Authorisation {
  id: string
  providerId: string
  shopId: string
}

declare module '../practice' {
  interface World {
    instalments: {
      /** How far each user's sign-up is: 2 under review, 3 turned down, 4 approved. */
      merchants: Map<string, number>
      authorisations: Authorisation[]
      /** By their id. */
      orders: Map<string, SoldOrder>
      /** How often the payment of an order was asked about. */
      questions: Map<string, number>
      /** Who has seen the guide. */
      guided: Set<string>
    }
  }
}

export const soldCodes = {
  /** Its kind is never sold in instalments. */
  refused: labelled[2].QrCode,
  ofProvider: codeOf(skus.lithium, 9101),
  ofOthers: codeOf(skus.lithium, 9102),
}

export const authorisationOf = ({ instalments }: World, shopId: string) =>
  instalments.authorisations.find(each => each.shopId === shopId)

/** The approved merchant on whose account a user sells. */
export function accountOf(world: World, userId: string) {
  const { merchants } = world.instalments
  const merchant = authorisationOf(world, userId)?.providerId ?? userId
  return merchants.get(merchant) === 4 ? merchant : undefined
}

/** What the pages find when they ask for somebody's merchant record; nothing before the first application. */
export function merchantRecord(world: World, userId: string) {
  const shop = authorisationOf(world, userId)
  const merchant = world.users.get(shop?.providerId ?? userId)?.record
  const applyStatus = merchant && world.instalments.merchants.get(merchant.userId)
  if (!applyStatus) return ''
  const { userRecordName: userName, userRecordNo } = merchant
  const own = { applyStatus, userId: merchant.userId, userName, userRecordNo }
  if (applyStatus !== 4) return own
  const approved = { ...own, btRecordNo: `KRGF${userRecordNo}`, btUserId: `jd_${merchant.userId}` }
  const record = world.users.get(userId)!.record
  return shop
    ? {
        ...approved,
        bsqUserId: userId,
        ckUserRecordName: record.userRecordName,
        ckUserRecordNo: record.userRecordNo,
      }
    : approved
}

/** A battery goes by its code and by the number of its card. */
const sameBattery = (world: World, one: string, other: string) =>
  one === other || (cardBattery(world, one)?.code ?? one) === (cardBattery(world, other)?.code ?? other)

/** The order that keeps a battery from being sold again. */
export const orderOfBattery = (world: World, code: string) =>
  [...world.instalments.orders.values()].find(
    order => isOneOf(order.orderStatus, 0, 3, 4) && sameBattery(world, order.goodsBarCode, code),
  )

export function checkBattery(world: World, userId: string, code: string) {
  const account = accountOf(world, userId)
  if (!account) return { type: '4' }
  const order = orderOfBattery(world, code)
  if (order) return order.userId === account ? { type: '3', order } : { type: '2' }
  return { type: sameBattery(world, code, soldCodes.refused) ? '1' : '0' }
}

const terms = { 3: 0.018, 6: 0.036, 12: 0.072 }
export const termNames = { 3: 'three', 6: 'six', 12: 'twelve' } as const

/** Who bears the interest: the maker (3), the merchant (2) or the car owner (1). */
const subsidies: Record<string, number> = { [skus.agm60]: 3, [skus.lithium]: 3, [skus.agm80]: 2, [skus.efb]: 2 }

/** The prices of a kind of battery for each number of instalments. */
export function ratesOf(sku: string) {
  const goods = goodsOfCode(sku)
  if (!goods) return undefined
  const type = subsidies[sku] ?? 1
  const price = goods.retail || 800
  const yuan = (amount: number) => amount.toFixed(2)
  const ofTerms = ([3, 6, 12] as const).map(count => {
    const interest = price * terms[count]
    const isBorne = type === 2
    const rate = (terms[count] * 100).toFixed(1)
    const discount = count === 6 ? ((terms[count] * 100) / 2).toFixed(1) : ''
    return {
      [`${termNames[count]}Amount`]: yuan(isBorne ? price : price + interest),
      [`${termNames[count]}DeliveryAmount`]: yuan(isBorne ? price - interest : price),
      [`${termNames[count]}Interest`]: isBorne ? '' : yuan(interest),
      [`${termNames[count]}Rate`]: rate,
      [`${termNames[count]}RateDiscount`]: discount,
    }
  })
  return Object.assign({ skuPrice: yuan(price), type, remark: '', activityCode: `BT${type}` }, ...ofTerms) as Record<
    string,
    string | number
  >
}

/** The orders that the provider and others have made so far. */
function sampleOrders(world: World) {
  const provider = userByAccount(world, 'provider')!.record
  const other = userByAccount(world, 'several')!.record
  const longNamed = world.users.get('100212')!.record
  const rows: [
    code: string,
    status: string,
    time: string,
    count: string,
    shop?: typeof provider,
    by?: typeof provider,
  ][] = [
    [soldCodes.ofProvider, '0', lately(4 / 1440), '6'],
    [codeOf(skus.lithium, 9103), '4', lately(2 / 24), '12', longNamed],
    [codeOf(skus.agm60, 9104), '3', lately(3 / 24), '3'],
    [codeOf(skus.agm80, 9105), '2', lately(5 / 24), '3'],
    [codeOf(skus.agm80, 9106), '0', lately(6 / 24), '6'],
    [codeOf(skus.agm60, 9107), '5', daysAgo(32), '6'],
    [codeOf(skus.agm60, 9108), '6', daysAgo(33), '12'],
    [codeOf(skus.lithium, 9109), '4', daysAgo(34), '3', longNamed],
    [soldCodes.ofOthers, '4', lately(1), '3', other, other],
  ]
  return rows.map(([code, orderStatus, time, count, shop = provider, by = provider], at): SoldOrder => {
    const goods = goodsOfCode(code)!
    const rates = ratesOf(goods.sku)!
    const name = termNames[Number(count) as keyof typeof termNames]
    const isSubsidised = rates.type === 3 && count !== '12'
    return {
      orderId: String(980001 + at),
      orderNo: `BT${time.replace(/\D/g, '')}${String(at + 1).padStart(4, '0')}`,
      orderStatus,
      goodsBarCode: batchOf(code),
      sku: goods.sku,
      goodsName: goods.name,
      userId: by.userId,
      userRecordName: by.userRecordName ?? '',
      userRecordNo: String(by.userRecordNo ?? ''),
      ckUserId: shop.userId,
      ckUserRecordName: shop.userRecordName ?? '',
      ckUserRecordNo: String(shop.userRecordNo ?? ''),
      orderAmount: String(rates.skuPrice),
      payAmount: String(isSubsidised ? rates.skuPrice : rates[`${name}Amount`]),
      periodizationCount: count,
      interestRate: String(rates[`${name}RateDiscount`] || rates[`${name}Rate`]),
      businessAmount: String(rates[`${name}DeliveryAmount`]),
      isSubsidy: isSubsidised ? 2 : 1,
      orderTime: time,
      createTime: time,
      payTime: isOneOf(orderStatus, 0, 2) ? '' : timeText(serverTime(time) + 120_000),
      payUrl: `https://pay.example.com/bt/${980001 + at}`,
    }
  })
}

/** The provider is a merchant already, two others are on their way, and two of the provider's shops sell for it. */
export function addInstalmentSamples(world: World) {
  if (world.instalments) return
  const providerId = userByAccount(world, 'provider')!.record.userId
  world.instalments = {
    merchants: new Map([
      [providerId, 4],
      [userByAccount(world, 'several')!.record.userId, 4],
      [userByAccount(world, 'transferPoint')!.record.userId, 2],
      [userByAccount(world, 'severalShop')!.record.userId, 3],
    ]),
    authorisations: ['100212', '100214'].map((shopId, at) => ({ id: String(970001 + at), providerId, shopId })),
    orders: new Map(sampleOrders(world).map(order => [order.orderId, order])),
    questions: new Map(),
    guided: new Set(),
  }
}
