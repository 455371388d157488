import { callSales, requests } from './backend'
import { rowsOf } from './reply'

/** The entries of one of the recycling backend's dictionaries. Throws when the read was refused or lost. */
export const readDictionary = async (dicTypeCode: string) =>
  rowsOf(await requests.doPostRecycle<{ dName: string }[]>('baseWeb/queryBaseDictByDicTypeCode', { dicTypeCode }))

/** Business codes by the name of the province, joined by ","; nothing when the dictionary holds no such table. */
export async function readBusinessByProvince(): Promise<Record<string, string> | undefined> {
  const [first] = await readDictionary('SALE_BUSINESS')
  try {
    return JSON.parse(first?.dName ?? '') || undefined
  } catch {
    // It can't be read.
  }
}

export interface VisitDictEntry {
  dic_code?: string | number
  /** The text that is shown. */
  dic_value: string
  dic_name: string
}

/** The entries of one of the sales backend's dictionaries. Throws when the read was refused or lost. */
export const queryDicList = async (dicGroupCode: string) =>
  rowsOf(await callSales<VisitDictEntry[]>('/vlmVisit/queryDicList', { dicGroupCode }, 'GET'))
