import { timeText, type World } from '../practice'
import { goodsOfCode } from './goods'

export const stockStates = { atProvider: 1, inShop: 2, withCard: 3 }

/** A new battery that somebody has scanned. */
export interface NewBattery {
  code: string
  sku: string
  /** The order that it was delivered on, until it comes back. */
  orderId?: string
  /** The after-sales order that took it back, until somebody takes it in or delivers it. */
  returnedBy?: string
  /** Who took it in last, and all who ever did. */
  holderId?: string
  holderIds: string[]
  /** The provider and the shop that scanned it last. */
  providerId?: string
  shopId?: string
  /** Unset until it is taken into a stock. */
  status?: number
  storageTime?: string
  /** The newest first. */
  trail: { operateName: string; operateTime: string }[]
}

declare module '../practice' {
  interface World {
    newBatteries: Map<string, NewBattery>
  }
}

export const unknownCode = '条码库不存在此电池条码'

/** For a code that names a goods; a battery gets its record with its first event. */
export function recordEvent({ newBatteries }: World, code: string, operateName: string, operateTime = timeText()) {
  const battery = newBatteries.get(code) ?? { code, sku: goodsOfCode(code)!.sku, holderIds: [], trail: [] }
  newBatteries.set(code, battery)
  battery.trail.unshift({ operateName, operateTime })
  return battery
}

/** The order that a battery stands delivered on. */
export const orderOfCode = ({ newBatteries, salesOrders }: World, code: string) =>
  salesOrders.get(newBatteries.get(code)?.orderId ?? '')
