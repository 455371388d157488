import { showRefusal } from '@/common/action'
import { accepted, requests, type BackendReply } from '@/common/backend'
import { askDictionary, businessByProvince } from '@/common/dictionary'
import type { BaseUserRecord } from '@/common/session/records'
import { NetworkError } from '@/platform/http'
import { scopeChips } from './codes'
import type { Shop, ShopForm } from './form'
import { dealerIn, fillCloudDealer, isUnderReview } from './lookups'
import type { FoundProvider, UserRecordParts } from './records'

export const askMaster = (userId: unknown) =>
  requests.doPostRecycle<BaseUserRecord>('appUserService/queryBaseUserInfoById', { userId })

/** What each platform knows of an account. */
export const askParts = (userId: unknown) =>
  requests.doPostRecycle<UserRecordParts>('appUserService/queryUserInfoById', { userId })

/** The provider to whom a phone number belongs. */
export const askProvider = (phone: string) =>
  requests.doPostRecycle<FoundProvider | ''>('appUserService/queryPFWS', { phone })

/** Whether those who register under a provider must prove their phone number. */
export const setcode = (userId: unknown) =>
  requests.doPostRecycle<boolean>('appUserService/queryIsNeedVerifyCode', { userId })

/** Reads which businesses each province opens; without an answer the session's copy does. */
async function loadSaleBusiness(form: ShopForm) {
  try {
    form.saleBusiness = businessByProvince(await askDictionary('SALE_BUSINESS')) ?? form.saleBusiness
  } catch (error) {
    if (!(error instanceof NetworkError) || !Object.keys(form.saleBusiness).length) throw error
  }
}

/** Gets a form ready for a new shop, under the provider whom an invitation names; gives that provider's record. */
export async function loadNew({ form }: Shop, superior?: string): Promise<BaseUserRecord | undefined> {
  const business = loadSaleBusiness(form)
  if (!superior) {
    await business
    return
  }
  form.userPid = superior
  form.userRegid = superior
  const [code, master] = await Promise.all([setcode(superior), askMaster(superior), business])
  if (accepted(code)) form.needcode = Boolean(code.data)
  if (!accepted(master) || !master.data) return
  form.hasFWS = true
  form.upuserRecordName = master.data.userRecordName ?? ''
  form.userBusinessList = scopeChips(form.saleBusiness[master.data.provinceName ?? ''])
  return master.data
}

/**
 * What a form can't do without: an account that is saved without its records loses what stands there.
 * A refusal is told and leaves the page as a lost answer does, with a way to try again.
 */
async function needed<Data>(question: Promise<BackendReply<Data>>) {
  const reply = await question
  if (accepted(reply) && reply.data) return reply.data
  showRefusal(reply)
  throw new NetworkError('record')
}

const text = (value: unknown) => String(value ?? '')

function fillAccount(form: ShopForm, parts: UserRecordParts, base: BaseUserRecord) {
  Object.assign(form, {
    parts,
    uId: base.userId,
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
    nopassText: `${text(base.userAuditType)}（${text(base.userAuditRemark)}）`,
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
  } satisfies Partial<ShopForm>)
}

function fillMaster(form: ShopForm, master: BaseUserRecord) {
  form.orderInfo = master
  form.userRecordNo = text(master.userRecordNo)
  form.userDealerNcNo = text(master.userDealerNcNo)
  form.userDealerNcName = text(master.userDealerNcName)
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

/** Opens the section of the order cloud as the account has it. */
function fillOwnCloud({ form, getwdobj }: Shop, opensCloud = false) {
  const dealer = dealerIn(form.parts.qorda)
  const ticked = form.userBusinessList.some(({ value, check }) => value === 'DSWD' && check)
  form.dswd = ticked || (opensCloud && Boolean(dealer))
  if (!form.dswd) form.bjqorda = false
  else if (dealer) {
    form.bjqorda = true
    form.wddsh = isUnderReview(dealer)
    fillCloudDealer(form, dealer)
  } else if (!opensCloud) void getwdobj()
}

/** Loads an account into the form. */
export async function loadAccount(shop: Shop, userId: string, { ownProvince, bound, opensCloud }: AccountRules = {}) {
  const { form } = shop
  const [, parts, master] = await Promise.all([
    loadSaleBusiness(form),
    needed(askParts(userId)),
    needed(askMaster(userId)),
  ])
  const base = parts.baseUserInfo ?? master
  fillAccount(form, parts, base)
  fillMaster(form, master)
  const superior = ownProvince ? master : (await askMaster(form.userPid)).data
  form.hasFWS = Boolean(superior)
  if (!superior) return
  form.upuserRecordName = text(superior.userRecordName)
  form.userBusinessList = scopeChips(form.saleBusiness[text(superior.provinceName)], base.userBusiness, bound)
  fillOwnCloud(shop, opensCloud)
}
