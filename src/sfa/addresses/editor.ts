import type { Navigation } from '@/app/page'
import { showToast } from '@/app/ui'
import { defineHandOver } from '@/common/navigation/handOver'
import { isSet } from '@/common/values/codes'
import type { DeliveryAddress } from './calls'

/** The address to edit. */
export const addressToEdit = defineHandOver<DeliveryAddress>('addSfaDealerDeliver', { kept: true })
/** The dealer that a new address is for. */
export const newAddressDealer = defineHandOver<string>('addSfaDealerDeliverdealerId', { kept: true })
/** The editor may have saved or deleted an address in this session. */
export const addressesMayHaveChanged = defineHandOver<boolean>('getaddSfaDealer')

const editor = '/sfa/pages/customerList/editAdd'

/** Whose the address is; without either, it belongs to the shop that the user orders for, if there is one. */
export interface AddressOwner {
  /** Not to that shop. */
  mycenter?: boolean
  /** To this one. */
  shop?: string
}

export function editAddress({ openPage }: Navigation, address: DeliveryAddress, owner: AddressOwner = {}) {
  addressToEdit.set(address)
  openPage(editor, { bianji: true, ...owner })
}

export function addAddress({ openPage }: Navigation, dealerId: string | number, owner: AddressOwner = {}) {
  if (!isSet(dealerId)) return showToast('没有采购账号')
  newAddressDealer.set(String(dealerId))
  openPage(editor, { ...owner })
}
