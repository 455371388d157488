import { briefly } from '@/common/navigation/pause'
import { isSet, sameCode } from '@/common/values/codes'
import { readBusinessByProvince } from '@/common/requests/dictionary'
import { readMaster } from '@/common/trade/masterRecord'
import { Changed } from '@/common/records/recordChange'
import { quietly, unlessRefused } from '@/common/requests/quietly'
import type { BaseUserRecord } from '@/common/session/records'
import { readNeedsCode, readParts } from './calls'
import { onlineOrders, scopeChips } from './codes'
import { accountIn, editedEntries, entriesOf, newForm, type Shop, type ShopForm } from './form'
import { dealerIn, fillCloudDealer, isUnderReview } from './lookups'
import type { UserRecordParts } from './records'

/** Reads which businesses each province opens; without an answer the session's copy does, if there is one. */
async function loadBusinesses(form: ShopForm) {
  const read = readBusinessByProvince()
  const hasCopy = Object.keys(form.businessesByProvince).length > 0
  form.businessesByProvince = (await (hasCopy ? briefly(quietly(read)) : read)) ?? form.businessesByProvince
}

/**
 * Gets a form ready for a new shop, under the provider whom an invitation names; gives that provider's record. When the
 * backend doesn't give it, the form asks for the provider's phone number.
 */
export async function loadNew({ form }: Shop, superior?: string): Promise<BaseUserRecord | undefined> {
  const business = loadBusinesses(form)
  if (!superior) {
    await business
    return
  }
  Object.assign(form.superior, { id: superior, registeredUnder: superior })
  const [needsCode, master] = await Promise.all([
    unlessRefused(readNeedsCode(superior)),
    unlessRefused(readMaster(superior)),
    business,
  ])
  form.superior.needsCode = isSet(needsCode)
  if (!master) return
  Object.assign(form.superior, { isKnown: true, name: master.userRecordName ?? '' })
  form.businesses.chips = scopeChips(form.businessesByProvince[master.provinceName ?? ''])
  return master
}

const text = (value: unknown) => String(value ?? '')

function fillAccount(form: ShopForm, parts: UserRecordParts, master: BaseUserRecord) {
  const account = accountIn({ parts, master })
  Object.assign(form, {
    parts,
    master,
    shopName: text(account.userRecordName),
    shopCode: text(master.userRecordNo),
    contactName: text(account.userContactName),
    contactPhone: text(account.userContactPhone),
    saleChannel: text(account.userSaleType),
    userClass: {
      name: text(account.userClass),
      dealerCode: text(master.userDealerNcNo),
      dealerName: text(master.userDealerNcName),
    },
    superior: { ...form.superior, id: text(account.userPid), registeredUnder: text(account.userRegid) },
    place: {
      provinceId: text(account.provinceId),
      cityId: text(account.cityId),
      districtId: text(account.userAreaId ?? form.place.districtId),
      provinceName: text(account.provinceName),
      cityName: text(account.cityName),
      districtName: text(account.districtName),
      townId: '',
      address: text(account.userAddress),
      longitude: text(account.userLng),
      latitude: text(account.userLat),
    },
    managedCity: text(master.userCustomerCity),
    isListed: sameCode(parts.baseUserInfo?.isMddh, 1),
    doorPhoto: master.userDoorImgId || 0,
    licence: { photo: master.userLicenseImgId || 0, isNew: false },
    certificate: { type: text(parts.battery?.recordSignType), photo: parts.battery?.recordSignPhoto || 0 },
  } satisfies Partial<ShopForm>)
}

interface AccountRules {
  /** The account's own province says which businesses are open, not that of its superior. */
  ownProvince?: boolean
  /** Businesses that the form offers only to an account that has them. */
  bound?: string[]
  /**
   * A dealer of the order cloud sees its section there, even if its business does not name the online orders. Nobody is
   * looked up by phone before the user asks for it.
   */
  opensCloud?: boolean
}

type Filled = Pick<Shop, 'form' | 'findCloudDealer'>

/** Opens the section of the order cloud as the account has it. */
function fillOwnCloud({ form, findCloudDealer }: Filled, opensCloud = false) {
  const dealer = dealerIn(form.parts.qorda)
  const ticked = form.businesses.chips.some(({ value, check }) => value === onlineOrders && check)
  form.businesses.inCloud = ticked || (opensCloud && Boolean(dealer))
  if (!form.businesses.inCloud) form.cloud.isKnown = false
  else if (dealer) {
    Object.assign(form.cloud, { isKnown: true, isUnderReview: isUnderReview(dealer) })
    fillCloudDealer(form, dealer)
  } else if (!opensCloud) void findCloudDealer()
}

async function fill(shop: Filled, userId: string, { ownProvince, bound, opensCloud }: AccountRules) {
  const { form } = shop
  const [, parts, master] = await Promise.all([loadBusinesses(form), readParts(userId), readMaster(userId)])
  if (!parts || !master) return
  fillAccount(form, parts, master)
  const superiorId = text(form.superior.id)
  const superior = ownProvince ? master : isSet(superiorId) ? await readMaster(superiorId) : undefined
  form.superior.isKnown = Boolean(superior)
  if (superior) {
    form.superior.name = text(superior.userRecordName)
    const provinceScopes = form.businessesByProvince[text(superior.provinceName)]
    form.businesses.chips = scopeChips(provinceScopes, accountIn(form).userBusiness, bound)
    fillOwnCloud(shop, opensCloud)
  }
  return master
}

const copyOf = <Value>(value: Value) => JSON.parse(JSON.stringify(value)) as Value

/**
 * Loads an account into the form, and gives its master record. Nothing when a record is missing: saved without it, the
 * account would lose what stands there.
 */
export async function loadAccount(shop: Shop, userId: string, rules: AccountRules = {}) {
  // The page may know these by its address.
  const { districtId } = shop.form.place
  const { isKnown } = shop.form.cloud
  const master = await fill(shop, userId, rules)
  if (!master) return
  shop.seen = copyOf(entriesOf(shop.form))
  shop.readAnew = async () => {
    const form = newForm()
    form.place.districtId = districtId
    form.cloud.isKnown = isKnown
    const findCloudDealer = async () => void (form.cloudLookUp = 'open')
    if (!(await fill({ form, findCloudDealer }, userId, rules))) throw new Changed()
    return form
  }
  return master
}

/** Lays what was edited over the account as it stands now: a save must put nothing back that others have changed. */
export function followAccount(shop: Shop, now: ShopForm) {
  const edits = editedEntries(shop)
  const stored = copyOf(entriesOf(now))
  shop.seen = copyOf({ ...stored, ...Object.fromEntries(Object.keys(edits).map(name => [name, undefined])) })
  Object.assign(shop.form, stored, edits, { parts: now.parts, master: now.master })
  // An earlier save may have made the dealer: without its id there would be a second one.
  if (shop.form.businesses.inCloud) shop.form.cloud.id ||= dealerIn(now.parts.qorda)?.d_id ?? ''
}
