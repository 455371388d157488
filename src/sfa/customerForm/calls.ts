import { isUnknown, type Change } from '@/common/records/action'
import { requests } from '@/common/requests/backend'
import { needed } from '@/common/requests/failure'
import { sameCode } from '@/common/values/codes'
import { unlessRefused } from '@/common/requests/quietly'
import { rowsOf } from '@/common/requests/reply'
import { ownDealerId, ownUserId } from '../cart/buyer'
import { readCustomer } from '../customers/calls'
import { salesText } from '../customers/texts'
import type { BrandEntry } from './brands'
import { namesakesOf, noteNamesakes, type CustomerEntries, type CustomerFields } from './entries'

export const readBrandDictionary = async (): Promise<BrandEntry[]> =>
  rowsOf(await requests.doPostSfa<BrandEntry[]>('common/queryDic', { code: 'dealerBrand' })).map(entry => ({
    dic_name: salesText(entry.dic_name),
    dic_value: salesText(entry.dic_value),
  }))

interface Street {
  street_id: string | number
  street_name: string
}

/** The streets in the rep's charge. */
export const readStreets = async () =>
  rowsOf(await requests.doPostSfa<Street[]>('common/queryYWGXStreet_onlyStreet', { userId: ownUserId() }))

const idsFrom = async (path: string, fields: Record<string, unknown>) =>
  rowsOf(await requests.doPostSfa<{ dealerId: unknown }[]>(path, fields)).map(row => salesText(row.dealerId))

/** The ids of the customers that have this mobile number. */
export const findByMobile = (dataDealer: string) => idsFrom('sfaDealer/querySfaDealerDtoList', { dataDealer })

/** The ids of the other customers that have this name. */
export const findByName = (dealerName: string, dealerId = '') =>
  idsFrom('sfaDealer/checkSfaDealer', { dealerId, dealerName, managerId: ownDealerId() })

const store = (fields: CustomerFields, dealerId?: string) =>
  requests.doPostSfa('sfaDealer/addSfaDealer', {
    ...(dealerId && { dealerId }),
    ...fields,
    dealerStatus: '1',
    userId: needed(ownUserId()),
  })

export const updateCustomer = (dealerId: string, fields: CustomerFields): Change => ({
  send: () => store(fields, dealerId),
})

/** @param form keeps what earlier tries have shown, also over a reload */
export function addCustomer(fields: CustomerFields, form: CustomerEntries): Change {
  const { dealerName, dealerContactMobile } = fields
  const key = ['new customer', dealerName, dealerContactMobile]
  const isRepeat = isUnknown(key)
  return {
    key,
    maybeDone: '网络异常，客户可能已保存，请稍后再次提交',
    async before() {
      if (form.storedId || namesakesOf(form, dealerName)) return
      noteNamesakes(form, dealerName, (await unlessRefused(findByName(dealerName))) ?? [])
    },
    send: () => store(fields, form.storedId),
    async isDone() {
      if (form.storedId) return false
      for (const id of await findByName(dealerName)) {
        if (namesakesOf(form, dealerName)?.includes(id)) continue
        if (sameCode((await readCustomer(id))?.dealerContactMobile, dealerContactMobile)) form.storedId = id
      }
      // The form may have changed since the first try: a repeat goes out as an update of what that has stored.
      return Boolean(form.storedId) && !isRepeat
    },
  }
}
