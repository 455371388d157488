import { accepted, requests } from '@/common/backend'

export type DictionaryCode = 'SALE_BUSINESS' | 'FWS_ADD_ZDSLIST' | 'REVIEW_FAIL_TYPE'

/** The entries of a dictionary; none when the backend refuses. */
export async function readDictionary(dicTypeCode: DictionaryCode) {
  const reply = await requests.doPostRecycle<{ dName: string }[]>('baseWeb/queryBaseDictByDicTypeCode', { dicTypeCode })
  return (accepted(reply) && reply.data) || []
}

/** Business codes by the name of the province, joined by ","; nothing when they can't be read. */
export async function readSaleBusiness(): Promise<Record<string, string> | undefined> {
  const [first] = await readDictionary('SALE_BUSINESS')
  try {
    return (first && JSON.parse(first.dName)) || undefined
  } catch {
    return undefined
  }
}
