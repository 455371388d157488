import { exact, fixed, sum, type Amount } from '@/common/values/numbers'
import { priceText, type PricingMode } from '@/common/values/prices'
import { timeText, type World } from '../practice'
import { creditLineOf, repayCredit, spendCredit } from './credit'
import { nextId } from './fields'
import type { Price } from './prices'
import { addStockLine, batteriesOn, batteryStatus, releaseBatteries, takeStock, usableTonnes } from './stock'
import type { Caller, Unit } from './units'

export const states = { open: 10, received: 15, complete: 30, refused: 5, void: -10 }

export interface OrderLine {
  og_goods_type: string
  og_pay_type: PricingMode
  /** "8350元/吨". */
  og_price: string
  /** Tonnes. */
  og_goods_weight: number
  og_goods_num: number | ''
  og_goods_ah?: number
  og_goods_jbs?: number
  /** The line's amount. */
  og_goods_price: string
  /** The tonnes that coupons cover, and the share of their cash. */
  occ_weight?: number
  divide_ratio?: number
}

export interface Payee {
  payCompany: string
  payUser: string
  payBank: string
  payBankNo: string
}

/** What a factory pays for an order. */
export interface Payment {
  /** 1 to be paid, 2 to be invoiced, 3 done, -1 cancelled. */
  status: number
  amount: number
  factoryId: string
  /** The mode of the credit. */
  type: string
  /** The credit lines that it was spent from. */
  creditIds: string[]
  addTime: string
  payee?: Payee
  /** Files of the order server: the vouchers, joined by ",", and the code by which a car owner claims the money. */
  vouchers?: string
  codeImgId?: string
}

export interface WarrantyCard {
  warranty_no: string
  warranty_time: string
  reward_price: number | ''
}

export interface CheckIn {
  xsdjImg: string
  zfpzImg: string
  qdLat: string
  qdLng: string
  qdAdder: string
}

/** Old batteries on their way from a seller to a buyer. Both stand in it as they were when it was made. */
export interface OutOrder {
  outId: string
  outNo: string
  addTime: string
  status: number
  seller: Unit
  buyer: Unit
  /** Who entered it. */
  madeBy: 'seller' | 'buyer'
  remark: string
  /** As expected. */
  lines: OrderLine[]
  /** Stated by a buyer who entered the order itself. `repaidBy` gives an order's repayment, whenever it was made. */
  hkAmount?: number
  checkIn?: CheckIn
  /** As the buyer weighed and settled it. */
  receipt?: { lines: OrderLine[]; amount: number; hkAmount?: number; checkIn?: CheckIn }
  payment?: Payment
  /** Set on a trade-in: the purchases of new batteries, orders of the sales backend. */
  purchaseIds?: string[]
  isKR?: 1 | 2
  cards: WarrantyCard[]
  krqPrice?: number
}

declare module '../practice' {
  interface World {
    outOrders: Map<string, OutOrder>
  }
}

interface Quantities {
  tonnes: Amount
  count?: number
  ah?: number
  plates?: number
}

export function pricedLine({ type, mode, price }: Price, { tonnes, count, ah, plates }: Quantities): OrderLine {
  return {
    og_goods_type: type,
    og_pay_type: mode,
    og_price: priceText({ gpPrice: price, gpSaleRuleCode: mode }),
    og_goods_weight: exact(tonnes).toNumber(),
    og_goods_num: count ?? '',
    og_goods_ah: ah,
    og_goods_jbs: plates,
    og_goods_price: fixed(exact({ ZL: tonnes, AH: ah, JB: plates, ZS: count }[mode]).times(price)),
  }
}

export const weightOf = (lines: OrderLine[]) => sum(...lines.map(line => line.og_goods_weight)).toNumber()
export const amountOf = (lines: OrderLine[]) => sum(...lines.map(line => line.og_goods_price)).toNumber()
export const repaidBy = (order: OutOrder) => order.receipt?.hkAmount ?? order.hkAmount
export const isIn = (order: OutOrder, ...names: (keyof typeof states)[]) =>
  names.some(name => states[name] === order.status)

export type NewOrder = Pick<OutOrder, 'seller' | 'buyer' | 'lines'> & Partial<OutOrder>

/** Enters an order. What it takes from the seller is the caller's business: `holdBatteries`, or `holdWeight`. */
export function addOrder({ outOrders }: World, about: NewOrder) {
  const { outId = nextId(outOrders.keys(), 910001), addTime = timeText() } = about
  const outNo = `HS${addTime.slice(0, 10).replace(/-/g, '')}${outId}`
  const order: OutOrder = {
    outId,
    outNo,
    addTime,
    status: states.open,
    madeBy: 'seller',
    remark: '',
    cards: [],
    ...about,
  }
  outOrders.set(outId, order)
  return order
}

/** Centres and transfer points keep their bulk stock in the books. */
const keepsBooks = ({ platform }: Unit) => platform === 'SCZX' || platform === 'JZZYD'

/** Makes a seller's stock give these lines in place of those it gave so far. When it can't, says why and changes nothing. */
export function holdWeight(world: World, seller: Unit, lines: OrderLine[], before: OrderLine[] = []) {
  if (!keepsBooks(seller)) return undefined
  const ofType = (rows: OrderLine[], type: string) => exact(weightOf(rows.filter(row => row.og_goods_type === type)))
  const changes = [...new Set([...lines, ...before].map(line => line.og_goods_type))].map(type => ({
    type,
    more: ofType(lines, type).minus(ofType(before, type)),
  }))
  const short = changes.find(({ type, more }) => more.gt(usableTonnes(world, seller.id, type)))
  if (short) return `${short.type}可用库存不足`
  for (const { type, more } of changes) takeStock(world, seller.id, type, more)
}

/** The order holds coded batteries, not weight. */
export const isOfBatteries = (world: World, order: OutOrder) => batteriesOn(world, order.outId).length > 0

/** The batteries become the buyer's. */
export function completeOrder(world: World, order: OutOrder) {
  const { outId, buyer, seller } = order
  order.status = states.complete
  for (const battery of batteriesOn(world, outId)) battery.goodsStatus = batteryStatus.gone
  for (const line of order.receipt?.lines ?? order.lines)
    addStockLine(world, {
      goodsRecordId: buyer.id,
      goodsType: line.og_goods_type,
      goodsCanuseWeight: line.og_goods_weight,
      goodsSaleRecordName: seller.name,
      outId,
    })
}

/** Of several purchases the one that has come furthest. */
export function purchaseStatusOf({ salesOrders }: World, { purchaseIds = [] }: OutOrder) {
  const found = purchaseIds.flatMap(id => salesOrders.get(id)?.orderStatus ?? [])
  return found.length ? Math.max(...found) : undefined
}

export const wrongState = '订单状态已变更，请刷新后查看'
export const notYours = '无权操作该订单'

/** Why somebody may not void an order; nothing when they may. */
export function voidProblem(world: World, order: OutOrder, { unit, userType }: Caller) {
  const isManager = userType === 'YWJL'
  const isSeller = unit?.id === order.seller.id
  if (!isManager && !isSeller && unit?.id !== order.buyer.id) return notYours
  if (isIn(order, 'void')) return '订单已作废'
  if (order.seller.platform === 'CZ' && order.payment?.status === 1) return undefined
  if (isSeller) {
    const isDelivered = [30, 40].includes(purchaseStatusOf(world, order) ?? 0)
    if (isIn(order, 'open') && isDelivered) return '换新订单已发货，不能作废'
    return isIn(order, 'open', 'refused') ? undefined : wrongState
  }
  if (!isIn(order, 'received') && !(isManager && isIn(order, 'open'))) return wrongState
  return order.payment ? '订单已生成付款单，不能作废' : undefined
}

/** Puts back all that the order took: stock, credit and a repayment. */
export function voidOrder(world: World, order: OutOrder) {
  const { outId, seller, buyer, receipt, payment } = order
  order.status = states.void
  if (isOfBatteries(world, order)) releaseBatteries(world, outId)
  else holdWeight(world, seller, [], receipt?.lines ?? order.lines)
  world.stockLines = world.stockLines.filter(line => line.outId !== outId)
  const debt = creditLineOf(world, buyer.id, seller.id)
  if (debt) repayCredit(debt, -(repaidBy(order) ?? 0))
  if (!payment) return
  payment.status = -1
  for (const line of world.creditLines) if (payment.creditIds.includes(line.id)) spendCredit(line, -payment.amount)
}

/** A company's orders as one of the two sides, the newest first. */
export const ordersOf = ({ outOrders }: World, side: 'seller' | 'buyer', unitId: string | undefined) =>
  [...outOrders.values()]
    .filter(order => order[side].id === unitId)
    .sort((one, other) => other.addTime.localeCompare(one.addTime) || Number(other.outId) - Number(one.outId))
