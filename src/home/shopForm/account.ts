import { briefly } from '@/common/navigation/pause'
import { isSet } from '@/common/values/codes'
import { readBusinessByProvince } from '@/common/requests/dictionary'
import { readMaster } from '@/common/trade/masterRecord'
import { Changed } from '@/common/records/recordChange'
import { quietly, unlessRefused } from '@/common/requests/quietly'
import type { BaseUserRecord } from '@/common/session/records'
import { readNeedsCode, readParts } from './calls'
import { listedCode, scopeChips } from './codes'
import { editedEntries, entriesOf, newForm, type Shop, type ShopForm } from './form'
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
  form.userPid = superior
  form.userRegid = superior
  const [needcode, master] = await Promise.all([
    unlessRefused(readNeedsCode(superior)),
    unlessRefused(readMaster(superior)),
    business,
  ])
  form.needcode = isSet(needcode)
  if (!master) return
  form.isSuperiorKnown = true
  form.upuserRecordName = master.userRecordName ?? ''
  form.userBusinessList = scopeChips(form.businessesByProvince[master.provinceName ?? ''])
  return master
}

const text = (value: unknown) => String(value ?? '')

function fillAccount(form: ShopForm, parts: UserRecordParts, base: BaseUserRecord) {
  Object.assign(form, {
    parts,
    userId: base.userId,
    userType: text(base.userType),
    userStatus: text(base.userStatus),
    dealerId: text(base.userRecordNo),
    storeName: text(base.userRecordName),
    userContactName: text(base.userContactName),
    userContactPhone: text(base.userContactPhone),
    userSaleType: text(base.userSaleType),
    userClass: text(base.userClass),
    userCompanyLegalPerson: text(base.userCompanyLegalPerson),
    userIdentityCard: text(base.userIdentityCard),
    userLicenseNo: text(base.userLicenseNo),
    rejectionReason: text(base.userAuditType) + (base.userAuditRemark ? `（${text(base.userAuditRemark)}）` : ''),
    userPid: text(base.userPid),
    userRegid: text(base.userRegid),
    provinceId: text(base.provinceId),
    cityId: text(base.cityId),
    userAreaId: text(base.userAreaId ?? form.userAreaId),
    provinceName: text(base.provinceName),
    cityName: text(base.cityName),
    districtName: text(base.districtName),
    userAddress: text(base.userAddress),
    longitude: text(base.userLng),
    latitude: text(base.userLat),
    recordSignType: text(parts.battery?.recordSignType),
    imgid1: parts.battery?.recordSignPhoto || 0,
    isMddh: listedCode(parts.baseUserInfo?.isMddh),
  } satisfies Partial<ShopForm>)
}

function fillMaster(form: ShopForm, master: BaseUserRecord) {
  form.master = master
  form.userRecordNo = text(master.userRecordNo)
  form.userDealerNcNo = text(master.userDealerNcNo)
  form.userDealerNcName = text(master.userDealerNcName)
  form.userCustomerCity = text(master.userCustomerCity)
  form.imgid2 = master.userLicenseImgId || 0
  form.imgid3 = master.userDoorImgId || 0
}

export interface AccountRules {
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
  const ticked = form.userBusinessList.some(({ value, check }) => value === 'DSWD' && check)
  form.dswd = ticked || (opensCloud && Boolean(dealer))
  if (!form.dswd) form.isCloudDealerKnown = false
  else if (dealer) {
    form.isCloudDealerKnown = true
    form.isCloudUnderReview = isUnderReview(dealer)
    fillCloudDealer(form, dealer)
  } else if (!opensCloud) void findCloudDealer()
}

async function fill(shop: Filled, userId: string, { ownProvince, bound, opensCloud }: AccountRules) {
  const { form } = shop
  const [, parts, master] = await Promise.all([loadBusinesses(form), readParts(userId), readMaster(userId)])
  if (!parts || !master) return
  const base = parts.baseUserInfo || master
  fillAccount(form, parts, base)
  fillMaster(form, master)
  const superior = ownProvince ? master : isSet(form.userPid) ? await readMaster(text(form.userPid)) : undefined
  form.isSuperiorKnown = Boolean(superior)
  if (superior) {
    form.upuserRecordName = text(superior.userRecordName)
    form.userBusinessList = scopeChips(form.businessesByProvince[text(superior.provinceName)], base.userBusiness, bound)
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
  const { userAreaId, isCloudDealerKnown } = shop.form
  const master = await fill(shop, userId, rules)
  if (!master) return
  shop.seen = copyOf(entriesOf(shop.form))
  shop.readAnew = async () => {
    const form = Object.assign(newForm(), { userAreaId, isCloudDealerKnown })
    const findCloudDealer = async () => void (form.wdLookUp = 'open')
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
  if (shop.form.dswd) shop.form.cloud.wdId ||= dealerIn(now.parts.qorda)?.d_id ?? ''
}
