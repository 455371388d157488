import type { Change } from '@/common/records/action'
import { changedRecord, setsOnly } from '@/common/records/recordChange'
import { requests } from '@/common/requests/backend'
import { needed } from '@/common/requests/failure'
import { sameCode } from '@/common/values/codes'
import { accepted, rowsOf } from '@/common/requests/reply'
import { ownDealerId, ownUserId } from '../cart/buyer'
import { readCustomer } from '../customers/calls'
import { salesText } from '../customers/texts'
import type { BrandEntry } from './brands'
import type { CustomerFields } from './entries'

export const readBrandDictionary = async (): Promise<BrandEntry[]> =>
  rowsOf(await requests.sfa<BrandEntry[]>('common/queryDic', { code: 'dealerBrand' })).map(entry => ({
    dic_name: salesText(entry.dic_name),
    dic_value: salesText(entry.dic_value),
  }))

interface Street {
  street_id: string | number
  street_name: string
}

/** The streets in the rep's charge. */
export const readStreets = async () =>
  rowsOf(await requests.sfa<Street[]>('common/queryYWGXStreet_onlyStreet', { userId: ownUserId() }))

const idsFrom = async (path: string, fields: Record<string, unknown>) =>
  rowsOf(await requests.sfa<{ dealerId: unknown }[]>(path, fields)).map(row => salesText(row.dealerId))

/** The ids of the customers that have this mobile number. */
export const findByMobile = (dataDealer: string) => idsFrom('sfaDealer/querySfaDealerDtoList', { dataDealer })

/** The ids of the other customers that have this name. */
export const findByName = (dealerName: string, dealerId = '') =>
  idsFrom('sfaDealer/checkSfaDealer', { dealerId, dealerName, managerId: ownDealerId() })

const store = (fields: CustomerFields, dealerId?: string) =>
  requests.sfa('sfaDealer/addSfaDealer', {
    ...(dealerId && { dealerId }),
    ...fields,
    dealerStatus: '1',
    userId: needed(ownUserId()),
  })

/**
 * @param fields are made as the request goes out
 * @param refresh reads the stored record anew, so that nothing is put back that somebody else has changed meanwhile
 */
export const updateCustomer = (
  dealerId: string,
  fields: () => CustomerFields,
  refresh?: () => Promise<unknown>,
): Change => ({
  record: setsOnly(`customer ${dealerId}`, 'forms'),
  before: async () => void (await refresh?.()),
  send: () => store(fields(), dealerId),
})

/**
 * A new customer as it was sent, and the customers that had its name before: finding one of them proves nothing. They are
 * not known where the name could not be checked.
 */
export interface SentCustomer {
  dealerName: string
  dealerContactMobile: string
  namesakes?: string[]
}

/** The id under which one of these was stored though no answer came; empty when none was. */
export async function findStored(sent: SentCustomer[]) {
  for (const { dealerName, dealerContactMobile, namesakes } of sent)
    for (const id of namesakes ? await findByName(dealerName) : [])
      if (!namesakes?.includes(id) && sameCode((await readCustomer(id))?.dealerContactMobile, dealerContactMobile))
        return id
  return ''
}

/** @param sent keeps what goes out, for `findStored` */
export const addCustomer = (fields: CustomerFields, sent: SentCustomer[], namesakes?: string[]): Change => ({
  record: changedRecord({
    name: 'new customer',
    entered: 'forms',
    async read() {
      const id = await findStored(sent)
      // With the name unchecked, nobody has told that it stands already, entered by a form that was left since.
      return id || (namesakes && sent.every(customer => customer.namesakes)) ? { id } : undefined
    },
    shown: { id: '' },
    isDone: now => Boolean(now.id),
  }),
  maybeDone: '网络异常，客户可能已保存，请稍后再次提交',
  async send() {
    const { dealerName, dealerContactMobile } = fields
    sent.push({ dealerName, dealerContactMobile, namesakes })
    const reply = await store(fields)
    if (!accepted(reply)) sent.pop()
    return reply
  },
})
