import { inject, provide, reactive, watch, type InjectionKey, type Ref } from 'vue'
import { globalData } from '@/app/globalData'
import { useDraft } from '@/common/forms/draft'
import type { BaseUserRecord } from '@/common/session/records'
import type { Chip } from '@/components/fields/ChipRow.vue'
import { noCloudDealer, useLookUps } from './lookups'
import { areaText } from './place'
import type { FileId, UserRecordParts } from './records'

type Id = string | number

/** What the forms of a shop hold. What is entered keeps its names: an open form finds it by these after a reload. */
export const newForm = () =>
  reactive({
    /** The account; 0 for one that is still to be made. */
    userId: 0 as Id,
    userType: 'ZDS',
    userStatus: 1 as Id,
    dealerId: '',
    storeName: '',
    userContactName: '',
    userContactPhone: '',
    needcode: false,
    mobileVerifyCode: '',
    userSaleType: '',
    userClass: '',
    userCompanyLegalPerson: '',
    userIdentityCard: '',
    userLicenseNo: '',
    rejectionReason: '',

    userPid: '' as Id,
    userRegid: '' as Id,
    /** The superior needs no phone number: it is known. */
    isSuperiorKnown: false,
    fwsphone: '',
    upuserRecordName: '',

    provinceId: '' as Id,
    cityId: '' as Id,
    userAreaId: '' as Id,
    provinceName: '',
    cityName: '',
    districtName: '',
    get areaText(): string {
      return areaText(this)
    },
    userAddress: '',
    /** A stored shop's position goes back as it came; a newly chosen one as the map gave it. */
    longitude: '' as Id,
    latitude: '' as Id,
    town: '',

    userRecordNo: '',
    userDealerNcNo: '',
    userDealerNcName: '',
    /** The city that was chosen for a provider, one of its manager's. */
    userCustomerCity: '',
    /** "1": the shop finder of the official account lists it. */
    isMddh: '0',

    /** The photos of certificate, licence and door. */
    imgid1: 0 as FileId,
    imgid2: 0 as FileId,
    imgid3: 0 as FileId,
    isEditlicence: 0,

    businessesByProvince: globalData.businessesByProvince ?? {},
    userBusinessList: [] as Chip[],
    /** The section of old batteries shows. */
    get takesOldBatteries(): boolean {
      return this.userBusinessList.some(({ value }) => value === 'JDHS')
    },
    recordSignType: '',

    /** The section of the order cloud shows. */
    dswd: false,
    /** Its data came with the account: no phone number is looked up for them. */
    isCloudDealerKnown: false,
    isCloudUnderReview: false,
    cloud: noCloudDealer(),
    /** How far the dealer of the present phone number is known. It stands here so that the draft keeps it. */
    wdLookUp: 'none' as 'none' | 'open' | 'answered',

    /** The account as it was loaded. */
    parts: {} as UserRecordParts,
    master: {} as Partial<BaseUserRecord>,
  })

export type ShopForm = ReturnType<typeof newForm>

/** What can be entered: without what follows from it, and the records that it was read from. */
export function entriesOf(form: ShopForm) {
  const {
    areaText: _text,
    takesOldBatteries: _shown,
    parts: _parts,
    master: _master,
    businessesByProvince: _scopes,
    ...entries
  } = form
  return entries
}
export type ShopEntries = ReturnType<typeof entriesOf>
type EntryName = keyof ShopEntries

function makeShop() {
  const form = newForm()
  return {
    form,
    /** The stored account as the form began with it; an entry that has gone out once is the user's own from then on. */
    seen: {} as Partial<ShopEntries>,
    /** Reads the account's form anew; nothing for a new shop. */
    readAnew: async (): Promise<ShopForm | undefined> => undefined,
    ...useLookUps(form),
  }
}

export type Shop = ReturnType<typeof makeShop>

/** Whoever changes one of these decides on all of them. */
const groups: EntryName[][] = [
  [
    'provinceId',
    'cityId',
    'userAreaId',
    'provinceName',
    'cityName',
    'districtName',
    'town',
    'userAddress',
    'longitude',
    'latitude',
  ],
  ['userPid', 'userRegid', 'isSuperiorKnown', 'fwsphone', 'upuserRecordName', 'needcode'],
  ['userClass', 'userDealerNcNo', 'userDealerNcName'],
  ['recordSignType', 'imgid1'],
  ['userBusinessList', 'dswd'],
  // Apart from the businesses: a look-up by phone fills it in, too.
  ['cloud', 'isCloudDealerKnown', 'isCloudUnderReview'],
]

/** What the user has changed of the stored account, each entry with what goes with it. */
export function editedEntries({ form, seen }: Pick<Shop, 'form' | 'seen'>): Partial<ShopEntries> {
  const entries = entriesOf(form)
  const edited = (Object.keys(entries) as EntryName[]).filter(
    name => JSON.stringify(entries[name]) !== JSON.stringify(seen[name]),
  )
  const names = edited.flatMap(name => groups.find(group => group.includes(name)) ?? [name])
  return Object.fromEntries(names.map(name => [name, entries[name]]))
}

const key: InjectionKey<Shop> = Symbol('shop form')

/** The form of a page; the sections on it find it by `useShopForm`. */
export function createShopForm() {
  const shop = makeShop()
  provide(key, shop)
  return shop
}

export const useShopForm = () => inject(key)!

/** Keeps what was entered over a reload, on top of what the page loads. */
export function keepEntries(shop: Shop, { state }: { state: Ref<string> }) {
  const { form } = shop
  const draft = useDraft<{ form?: object }>('shop', {})
  const isReady = () => state.value === 'ready'
  watch(isReady, () => Object.assign(form, draft.form), { flush: 'sync' })
  watch(form, () => isReady() && (draft.form = editedEntries(shop)), { flush: 'sync' })
}
