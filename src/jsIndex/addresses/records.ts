import { defineHandOver } from '@/common/navigation/handOver'

/** A delivery address of the points shop. */
export interface ReceiverAddress {
  dOrderReceiverId: string
  dDealerId?: string
  dUserId?: string
  dReceiverName?: string
  dReceiverMobile?: string
  dReceiverProvince?: string
  dReceiverCity?: string
  dReceiverDistrict?: string
  dReceiverTown?: string
  dReceiverAddress?: string
  dReceiverZip?: string
  /** 2 for the default one. */
  dIsDefault?: string | number
  /** The district's code. */
  dExt1?: string
}

/** The address picked last: every order of the session begins with it. */
export const chosenAddress = defineHandOver<ReceiverAddress>('integral_dealer_order_address', { kept: true })

export const placeText = (address: Partial<ReceiverAddress>) =>
  [address.dReceiverProvince, address.dReceiverCity, address.dReceiverDistrict, address.dReceiverAddress].join('')
