import { computed, ref } from 'vue'
import { globalData } from '@/app/globalData'
import { requests } from '@/common/backend'
import { splitCodes } from '@/common/codes'
import { sessionUser } from '@/common/session/current'
import type { Chip } from '@/components/ChipRow.vue'
import { tickedCodes } from '../shopForm/codes'
import type { MultiAreaShop } from './records'

/** Links a provider to a shop outside its own area, for some of its brands. */

/** Stands for the lithium line, for which the shop applies by itself. */
export const lithiumBrand = 'Karsto锂电'

const pUserId = () => sessionUser()?.userId

export const readLinks = (userId: string) =>
  requests.doPostRecycle<MultiAreaShop[]>('/multiAreaService/queryMultiAreaZds', { pUserId: pUserId(), userId })

export const findShop = (phone: string) =>
  requests.doPostRecycle<MultiAreaShop | ''>('multiAreaService/queryBaseUserInfoByPhone', { pUserId: pUserId(), phone })

export const addLink = (userId: string, multiAreaBrand: string) =>
  requests.doPostRecycle('/multiAreaService/saveMultiArea', { userId, pUserId: pUserId(), multiAreaBrand })

export const changeLink = (id: string | undefined, userId: string, multiAreaBrand: string) =>
  requests.doPostRecycle('multiAreaService/saveMultiArea', { userId, pUserId: pUserId(), multiAreaBrand, id })

export const deleteLink = (id?: string) => requests.doPostRecycle('multiAreaService/delectMultiArea', { id })

export const noBrands = '您还没有可跨区域配送的品牌或系列'

/** The brands and series that the provider may deliver to other areas, to be ticked. */
export function useAreaBrands() {
  const names = splitCodes(globalData.multiAreaBrand).filter(Boolean)
  const chips = ref<Chip[]>(names.map(name => ({ name, value: name, check: false })))
  return { chips, multiAreaBrand: computed(() => tickedCodes(chips.value)) }
}
