import type { Change } from '@/common/records/action'
import { setsOnly } from '@/common/records/recordChange'
import { requests } from '@/common/requests/backend'
import { needed } from '@/common/requests/failure'
import { sameCode } from '@/common/values/codes'
import { dataOf, rowsOf } from '@/common/requests/reply'
import { addedRow } from '@/common/records/addedRow'
import { removedRow } from '@/common/records/removedRow'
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
  dataOf(await requests.sfa<DealerRecord>('sfaDealer/querySfaDealer', { dealerId }))

/** The saved addresses; the dealer's own is not among them. */
export const readAddresses = async (dealerId: Code) =>
  rowsOf(await requests.sfa<DeliveryAddress[]>('sfaDealer/queryAddressList', { dealerId })).map(cleaned)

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

interface AddressFields extends Required<DealerContact> {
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

/**
 * Makes a new address, or replaces the one that `deliverId` names.
 *
 * @param fields are made as the request goes out
 */
export function saveAddress(fields: () => AddressFields): Change {
  const { dealerId, deliverId } = fields()
  const send = () => {
    const { dealerId, userId, ...more } = fields()
    return requests.sfa('sfaDealer/addSfaDealerDeliver', {
      dealerId: needed(dealerId),
      userId: needed(userId),
      ...more,
    })
  }
  if (deliverId) return { record: setsOnly(`address ${deliverId}`, 'forms'), send }
  const isThisOne = (row: DeliveryAddress) => contactFields.every(name => sameCode(row[name], fields()[name]))
  const readRows = async () => (dealerId ? readAddresses(dealerId) : undefined)
  const name = `new address of ${dealerId}`
  return { record: addedRow({ name, listedOn: 'below', readRows, idOf: row => row.deliverId, isThisOne }), send }
}

export const deleteAddress = ({ deliverId, dealerId }: DeliveryAddress, userId: Code): Change => ({
  record: removedRow(
    `address ${deliverId}`,
    async () => (dealerId ? readAddresses(dealerId) : undefined),
    row => sameCode(row.deliverId, deliverId),
  ),
  send: () => requests.sfa('sfaDealer/delectSfaDealerDeliver', { userId: needed(userId), deliverId }),
})
