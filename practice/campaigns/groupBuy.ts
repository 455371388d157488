/*
 * Keeps the practice orders in which a shop redeems a bought voucher for a battery.
 * addGroupBuySamples fills world.groupBuyOrders and has to run before addOrder, which reads the
 * list's length and puts the new order in front. Both build their orders with orderOf, which
 * derives ids, codes and amounts from a running number.
 */
import { cardBattery, cardCodes } from '../cards/cards'
import { timeText, type World } from '../practice'
import { codeOf, skus } from '../sales/goods'
import { userByAccount } from '../users'

/** A voucher that was bought on the video platform; each can be redeemed once. */
interface GroupBuyVoucher {
  code: string
  /** What its QR code holds. */
  link: string
  amount: number
}

export interface GroupBuyOrder {
  dyGrouponOrderId: string
  userId: string
  orderNo: string
  /** 1 paid, 2 pending, 3 refused. */
  status: 1 | 2 | 3
  dyGrouponCode: string
  batteryCode: string
  verificationTime: string
  verificationAmount: number
  statusMsg: string
  /**
   * Set only on orders with status 1.
   */
  grantTime?: string
  carImgId: string
  batteryImgId: string
}

declare module '../practice' {
  interface World {
    /** The newest first. */
    groupBuyOrders: GroupBuyOrder[]
  }
}

export const vouchers: GroupBuyVoucher[] = [
  { code: '1089336521740153', link: 'https://v.example.com/g/kR7aQ2/', amount: 100 },
  { code: '1089336521740268', link: 'https://v.example.com/g/Zm94xT/', amount: 150.5 },
]

const messages = {
  1: 'Karsto券已发放至您的账户，请在“Karsto券”中查看。',
  2: '电池生成质保卡并审核通过后，Karsto券将在7个工作日内发放。',
  3: '安装照片与电池条码不符，本单不发放Karsto券。',
}

/**
 * False for an unknown code as well as for a battery without a card. The look-up also stores a
 * record for a known battery that had none.
 */
export const hasCard = (world: World, code: string) => Boolean(cardBattery(world, code)?.card)

const day = 86_400_000

/**
 * The number decides nearly everything: 14 gives the id 7614 and the amount 100, while a multiple
 * of 3 such as 12 gives 150.5. The ids in sampleOrders rest on the 7600 used here, so the two must
 * change together.
 */
function orderOf(userId: string, number: number, status: GroupBuyOrder['status'], time: number): GroupBuyOrder {
  return {
    dyGrouponOrderId: String(7600 + number),
    userId,
    orderNo: `TG${timeText(time).slice(0, 10).replace(/-/g, '')}${String(number).padStart(4, '0')}`,
    status,
    dyGrouponCode: String(1089336521730000 + number * 37),
    batteryCode: status === 1 ? cardCodes.withCard : codeOf(skus.agm60, 9300 + number),
    verificationTime: timeText(time),
    verificationAmount: number % 3 ? 100 : 150.5,
    statusMsg: messages[status],
    ...(status === 1 && { grantTime: timeText(time + 6 * day).slice(0, 10) }),
    carImgId: '9142',
    batteryImgId: '9141',
  }
}

/** The ids of one order in each state. */
export const sampleOrders = { pending: '7614', paid: '7602', refused: '7601' }

/** Fourteen orders of the shop, twelve of them pending. */
export function addGroupBuySamples(world: World) {
  const { userId } = userByAccount(world, 'shop')!.record
  world.groupBuyOrders ??= Array.from({ length: 14 }, (_, at) => {
    // Counts down so that the newest comes first: number 14 is 2.3 days old and number 1, the
    // refused one, 32.2 days.
    const number = 14 - at
    return orderOf(userId!, number, number === 1 ? 3 : number === 2 ? 1 : 2, Date.now() - (at + 1) * 2.3 * day)
  })
}

/**
 * Takes a pending sample order and overwrites what the shop entered. The next number is the length
 * plus one, so after the fourteen samples the first new order gets the id 7615; removing orders
 * from the list would make ids repeat.
 */
export function addOrder(world: World, userId: string, fields: Record<string, string>) {
  const order: GroupBuyOrder = {
    ...orderOf(userId, world.groupBuyOrders.length + 1, 2, Date.now()),
    dyGrouponCode: fields.dyGrouponCode,
    batteryCode: fields.batteryCode,
    verificationAmount: Number(fields.verificationAmount),
    carImgId: fields.carImgId,
    batteryImgId: fields.batteryImgId,
  }
  // Added at the front, because the list is kept with the newest first.
  world.groupBuyOrders.unshift(order)
  return order
}
