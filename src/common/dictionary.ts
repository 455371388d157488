import { accepted, requests, type BackendReply } from '@/common/backend'

export type DictionaryCode = 'SALE_BUSINESS' | 'FWS_ADD_ZDSLIST' | 'REVIEW_FAIL_TYPE'
type Entries = { dName: string }[]

export const askDictionary = (dicTypeCode: DictionaryCode) =>
  requests.doPostRecycle<Entries>('baseWeb/queryBaseDictByDicTypeCode', { dicTypeCode })

/** The entries of a dictionary; none when the backend refuses. */
export async function readDictionary(code: DictionaryCode) {
  const reply = await askDictionary(code)
  return (accepted(reply) && reply.data) || []
}

/** What the SALE_BUSINESS dictionary says: business codes by the name of the province, joined by ",". */
export function businessByProvince(reply: BackendReply<Entries> | undefined): Record<string, string> | undefined {
  if (!reply || !accepted(reply)) return
  try {
    return JSON.parse(reply.data?.[0]?.dName ?? '') || undefined
  } catch {
    // It can't be read.
  }
}
