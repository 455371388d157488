import { inject, provide, reactive, watch, type InjectionKey, type Ref } from 'vue'
import { globalData } from '@/app/globalData'
import { useDraft } from '@/common/forms/draft'
import type { BaseUserRecord } from '@/common/session/records'
import { isSame } from '@/common/values/codes'
import type { Chip } from '@/components/fields/ChipRow.vue'
import { oldBatteries } from './codes'
import { noCloudDealer, useLookUps } from './lookups'
import type { FileId, UserRecordParts } from './records'

type Id = string | number

/**
 * What the forms of a shop or provider hold. Whoever changes one part of an entry decides on all of it: a save sends that
 * entry as it stands in the form, and the others as the account has them by then.
 */
export const newForm = () =>
  reactive({
    shopName: '',
    /** Shown only. */
    shopCode: '',
    contactName: '',
    contactPhone: '',
    smsCode: '',
    /** One of the `saleChannels`. */
    saleChannel: '',
    /** The class "经销商" has a dealer's code in the maker's order system. */
    userClass: { name: '', dealerCode: '', dealerName: '' },
    /** The provider above the shop. */
    superior: {
      id: '' as Id,
      /** Under whom the account was registered: a new one under this same provider. */
      registeredUnder: '' as Id,
      /** It is given, and needs no phone number to be found by. */
      isKnown: false,
      phone: '',
      name: '',
      /** Whoever registers under it proves the phone number by an SMS code. */
      needsCode: false,
    },
    place: {
      provinceId: '' as Id,
      cityId: '' as Id,
      districtId: '' as Id,
      provinceName: '',
      cityName: '',
      districtName: '',
      townId: '' as Id,
      address: '',
      /** A stored shop's position goes back as it came; a newly chosen one as the map gave it. */
      longitude: '' as Id,
      latitude: '' as Id,
    },
    /** The city to which a provider belongs, one of its manager's. */
    managedCity: '',
    /** The shop finder of the official account lists it. */
    isListed: false,
    doorPhoto: 0 as FileId,
    licence: { photo: 0 as FileId, isNew: false },
    /** What allows the shop to collect old batteries. */
    certificate: { type: '', photo: 0 as FileId },
    /** `inCloud`: it is a dealer of the order cloud, or is to become one, and the section of that shows. */
    businesses: { chips: [] as Chip[], inCloud: false },
    /** Apart from the businesses: a look-up by phone fills it in, too. */
    cloud: noCloudDealer(),
    /** How far the dealer of the present phone number is known. It stands here so that the draft keeps it. */
    cloudLookUp: 'none' as 'none' | 'open' | 'answered',

    // No entries, but what they are read from.
    businessesByProvince: globalData.businessesByProvince ?? {},
    /** The account as it was loaded, in two reads; a new one is that of a shop. */
    parts: {} as UserRecordParts,
    master: { userType: 'ZDS', userStatus: 1 } as Partial<BaseUserRecord>,
  })

export type ShopForm = ReturnType<typeof newForm>

export function entriesOf(form: ShopForm) {
  const { businessesByProvince: _scopes, parts: _parts, master: _master, ...entries } = form
  return entries
}
export type ShopEntries = ReturnType<typeof entriesOf>

/** The account's own record. Either read may be the one that has it. */
export const accountIn = ({ parts, master }: Pick<ShopForm, 'parts' | 'master'>) => parts.baseUserInfo || master

/** The section of old batteries shows. */
export const takesOldBatteries = ({ businesses }: ShopForm) =>
  businesses.chips.some(({ value }) => value === oldBatteries)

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

/** What the user has changed of the stored account. */
export function editedEntries({ form, seen }: Pick<Shop, 'form' | 'seen'>): Partial<ShopEntries> {
  const entries = Object.entries(entriesOf(form))
  return Object.fromEntries(entries.filter(([name, entry]) => !isSame(entry, seen[name as keyof ShopEntries])))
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
  const draft = useDraft('shop', { entries: {} as Partial<ShopEntries> })
  const isReady = () => state.value === 'ready'
  watch(isReady, () => Object.assign(form, draft.entries), { flush: 'sync' })
  watch(form, () => isReady() && (draft.entries = editedEntries(shop)), { flush: 'sync' })
}
