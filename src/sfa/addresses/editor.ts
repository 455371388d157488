import type { Navigation } from '@/app/page'
import { defineHandOver } from '@/common/navigation/handOver'
import type { DeliveryAddress } from './calls'

/** The address to edit. */
export const addSfaDealerDeliver = defineHandOver<DeliveryAddress>('addSfaDealerDeliver', { kept: true })
/** The dealer that a new address is for. */
export const addSfaDealerDeliverdealerId = defineHandOver<string>('addSfaDealerDeliverdealerId', { kept: true })
/** The editor may have saved or deleted an address in this session. */
export const getaddSfaDealer = defineHandOver<boolean>('getaddSfaDealer')

const editor = '/sfa/pages/customerList/editAdd'

/** With `mycenter` the shop that the user last ordered for does not become the address's owner. */
export function editAddress({ openPage }: Navigation, address: DeliveryAddress, mycenter = false) {
  addSfaDealerDeliver.set(address)
  openPage(editor, { bianji: true, ...(mycenter && { mycenter }) })
}

export function addAddress({ openPage }: Navigation, dealerId: string | number, mycenter = false) {
  addSfaDealerDeliverdealerId.set(String(dealerId))
  openPage(editor, mycenter ? { mycenter } : undefined)
}
