import type { Change } from '@/common/records/action'
import { requests } from '@/common/requests/backend'
import { needed } from '@/common/requests/failure'
import { sameCode } from '@/common/values/codes'
import { dataOf, rowsOf } from '@/common/requests/reply'
import { cleaned } from '../customers/texts'

type Code = string | number

/** Where a dealer takes deliveries. */
export interface DeliveryAddress {
  /** Empty for the address of the dealer's own record. */
  deliverId?: Code
  dealerId?: Code
  dealerContactName?: string
  dealerContactMobile?: string
  dealerAddress?: string
  /** The district's six digits. */
  dealerAreaId?: Code
  provName?: string
  cityName?: string
  areaName?: string
  dealerAddressLongitude?: Code
  dealerAddressLatitude?: Code
}

export type DealerContact = Pick<
  DeliveryAddress,
  'dealerContactName' | 'dealerContactMobile' | 'dealerAddress' | 'dealerAreaId'
>

export interface DealerRecord extends DealerContact {
  sfa_user_id?: Code
}

export const readDealer = async (dealerId: Code) =>
  dataOf(await requests.doPostSfa<DealerRecord>('sfaDealer/querySfaDealer', { dealerId }))

/** The saved addresses; the dealer's own is not among them. */
export const readAddresses = async (dealerId: Code) =>
  rowsOf(await requests.doPostSfa<DeliveryAddress[]>('sfaDealer/queryAddressList', { dealerId })).map(cleaned)

/** The entry that heads every list of addresses. */
export function ownAddress(dealer: DealerContact = {}): DeliveryAddress {
  const { dealerContactName, dealerContactMobile, dealerAddress, dealerAreaId } = cleaned(dealer)
  return { deliverId: '', dealerContactName, dealerContactMobile, dealerAddress, dealerAreaId }
}

/** The registered address, where the dealer has a record, and the saved ones. */
export async function readAllAddresses(dealerId: Code) {
  if (!dealerId) return []
  const [dealer, saved] = await Promise.all([readDealer(dealerId), readAddresses(dealerId)])
  return dealer ? [ownAddress(dealer), ...saved] : saved
}

export interface AddressFields extends Required<DealerContact> {
  /** The owner. */
  dealerId: Code
  /** Who acts. */
  userId: Code
  deliverId?: Code
  dealerAddressLongitude: Code
  dealerAddressLatitude: Code
  provinces: string
  citys: string
  areas: string
}

const contactFields = ['dealerContactName', 'dealerContactMobile', 'dealerAddress', 'dealerAreaId'] as const

/** Makes a new address, or replaces the one that `deliverId` names. */
export function saveAddress(fields: AddressFields): Change {
  const { dealerId, userId } = fields
  const send = () =>
    requests.doPostSfa('sfaDealer/addSfaDealerDeliver', {
      ...fields,
      dealerId: needed(dealerId),
      userId: needed(userId),
    })
  if (fields.deliverId) return { send }
  const isSame = (row: DeliveryAddress) => contactFields.every(name => sameCode(row[name], fields[name]))
  return {
    key: ['add address', dealerId, contactFields.map(name => fields[name])],
    send,
    isDone: async () => (await readAddresses(dealerId)).some(isSame),
  }
}

export function deleteAddress({ deliverId, dealerId }: DeliveryAddress, userId: Code): Change {
  const send = () => requests.doPostSfa('sfaDealer/delectSfaDealerDeliver', { userId: needed(userId), deliverId })
  if (!dealerId) return { send }
  return {
    key: ['delete address', deliverId],
    send,
    isDone: async () => !(await readAddresses(dealerId)).some(row => sameCode(row.deliverId, deliverId)),
  }
}
