import type { World } from '../practice'
import { areaFields, makeRecord } from '../samples'
import { idsOf, makeAccounts, type PracticeUser } from '../users'

/** Whoever buys or delivers new batteries. */
export interface Dealer {
  /** Its sales user id, by which the records name it. */
  id: string
  /** The id of its dealer record, which the replies carry. */
  dealerId: string
  name: string
  /** "LS" retail, "PF" wholesale, "JXS" dealer. */
  type: string
  contact: string
  mobile: string
  districtId: number
  address: string
  /** Who delivers what it orders itself. */
  supplierId?: string
  /** Unset for a dealer without an account. */
  user?: PracticeUser
}

interface DeliveryAddress {
  deliverId: string
  dealerId: string
  dealerContactName: string
  dealerContactMobile: string
  dealerAddress: string
  dealerAreaId: string
  provName: string
  cityName: string
  areaName: string
  dealerAddressLongitude: string
  dealerAddressLatitude: string
}

/** A dealer in the charge of a sales rep. */
export interface Customer {
  /** The rep's sales user id. */
  repId: string
  /** "1" prospect, "2" new, "3" healthy, "4" won back, "5" lost. */
  classify: string
  visitTime?: string
  /** From whom the rep can order for it. */
  supplierIds: string[]
  /** When it was entered. */
  addTime?: string
  /**
   * Further fields of its record, under the names of the replies: position, street, segment, brands, photos, `visitId`.
   * They hold over what the dealer itself says.
   */
  details?: Record<string, string>
}

declare module '../practice' {
  interface World {
    /** The dealers without an account; all others are read from their master records. */
    salesDealers: Map<string, Dealer>
    deliveryAddresses: DeliveryAddress[]
    /** By the dealer's `id`. */
    customers: Map<string, Customer>
  }
}

export const dealers = {
  provider: '300101',
  transferPoint: '300103',
  several: '300104',
  secondTier: '300121',
  farSecondTier: '300122',
  largeProvider: '300131',
  shop: '300201',
  severalShop: '300203',
  longNamedShop: '300212',
  chainShop: '300214',
  smallShop: '300215',
  remindedShop: '300222',
  wholesaler: '390001',
  lithiumWholesaler: '390002',
  prospect: '390011',
}

export const fieldRep = { userId: '300403', userRecordId: '800403' }

/** A rep who can order: unlike the others it has accounts, and its record id is not its user id. */
export function makeFieldRep(): PracticeUser {
  const record = makeRecord(
    '100403',
    'BFYWY',
    { name: '韩冬', firm: '', phone: '13800000012', district: 420103, address: '江汉区建设大道 700 号' },
    { userSaleType: '', userClass: '', userBusiness: '', userDoorImgId: '', userLicenseImgId: '' },
  )
  const { battery, partner } = makeAccounts(record, 'BFYWY')
  return {
    account: 'fieldrep',
    note: '能下电话订单',
    record,
    accounts: { battery, partner, sfa: { ...fieldRep, userType: 'YW' } },
    reply: { customerCityName: '武汉市', customerCityIds: '420100' },
  }
}

const isRep = ({ accounts }: PracticeUser) => accounts.sfa?.userType === 'YW'

/** An employee works with its employer's sales account. */
const ownsAccount = ({ accounts, record }: PracticeUser) => Boolean(accounts.sfa) && record.userType !== 'YG'

function ownerOf({ users }: World, id: string | undefined) {
  if (!id) return undefined
  for (const user of users.values()) {
    const { sfa } = user.accounts
    if ((sfa?.userId === id || sfa?.userRecordId === id) && ownsAccount(user)) return user
  }
}

/** Its superior; a provider without one buys from the wholesaler, and a lost shop from nobody. */
function supplierIdOf({ record }: PracticeUser) {
  if (record.userType === 'ZDS' && Number(record.isJh) === 3) return undefined
  if (Number(record.userPid)) return idsOf(String(record.userPid)).sales
  return record.userType === 'FWS' ? dealers.wholesaler : undefined
}

function dealerOfUser(user: PracticeUser): Dealer {
  const { record, accounts } = user
  return {
    id: accounts.sfa!.userId,
    dealerId: accounts.sfa!.userRecordId ?? accounts.sfa!.userId,
    name: record.userRecordName ?? '',
    type: record.userSaleType ?? '',
    contact: record.userContactName ?? '',
    mobile: record.userContactPhone ?? '',
    districtId: Number(record.userAreaId),
    address: record.userAddress ?? '',
    supplierId: supplierIdOf(user),
    user,
  }
}

/** By user id and by dealer id alike: the pages send a shop's user id in both places. */
export function dealerOf(world: World, id: string | undefined): Dealer | undefined {
  const owner = ownerOf(world, id)
  if (!owner) return world.salesDealers.get(id ?? '')
  return isRep(owner) ? undefined : dealerOfUser(owner)
}

/** The sales user id of the rep whom either of its ids names. */
export function repIdOf(world: World, id: string | undefined) {
  const owner = ownerOf(world, id)
  return owner && isRep(owner) ? owner.accounts.sfa!.userId : undefined
}

/** The dealer or rep behind an id, as the records name it. */
export const partyIdOf = (world: World, id: string | undefined) => ownerOf(world, id)?.accounts.sfa!.userId

export const isManagerId = ({ users }: World, userId: string | undefined) => users.get(userId ?? '')?.role === 'YWJL'

export const providersOf = (world: World) =>
  [...world.users.values()].filter(user => user.record.userType === 'FWS' && ownsAccount(user)).map(dealerOfUser)

export const noSupplier = '您所在的区域暂无配送商，请联系业务经理'

export const customersOf = (world: World, repId: string | undefined) =>
  [...world.customers].flatMap(([id, customer]) => (customer.repId === repId ? (dealerOf(world, id) ?? []) : []))

/** The suppliers that are linked to a rep's customer; of anybody else its own. */
export const suppliersOf = (world: World, { id, supplierId }: Dealer) =>
  (world.customers.get(id)?.supplierIds ?? [supplierId]).flatMap(each => dealerOf(world, each) ?? [])

export const addressesOf = ({ deliveryAddresses }: World, { id, dealerId }: Dealer) =>
  deliveryAddresses.filter(address => [id, dealerId].includes(address.dealerId))

export function dealerRecord({ customers }: World, dealer: Dealer) {
  const customer = customers.get(dealer.id)
  return {
    dealerId: dealer.dealerId,
    sfa_user_id: dealer.id,
    dealerName: dealer.name,
    dealerType: dealer.type,
    dealerContactName: dealer.contact,
    dealerContactMobile: dealer.mobile,
    dealerAddress: dealer.address,
    dealerAreaId: String(dealer.districtId),
    dealerClassify: customer?.classify ?? '',
    visitTime: customer?.visitTime ?? '',
    ...customer?.details,
  }
}

export const supplierRow = (dealer: Dealer) => ({
  dealer_id: dealer.dealerId,
  dealer_name: dealer.name,
  dealer_type: dealer.type,
  dealer_address: dealer.address,
  dealer_contact_name: dealer.contact,
  dealer_contact_mobile: dealer.mobile,
})

/** An address in the dealer's own district. */
export function addressNear(dealer: Dealer, deliverId: string, name: string, mobile: string, place: string) {
  const { provinceName, cityName, districtName, userAreaId } = areaFields(dealer.districtId)
  return {
    deliverId,
    dealerId: dealer.id,
    dealerContactName: name,
    dealerContactMobile: mobile,
    dealerAddress: `${provinceName}${cityName}${districtName}${place}`,
    dealerAreaId: userAreaId,
    provName: provinceName,
    cityName,
    areaName: districtName,
    dealerAddressLongitude: String(dealer.user?.record.userLng ?? ''),
    dealerAddressLatitude: String(dealer.user?.record.userLat ?? ''),
  } satisfies DeliveryAddress
}
