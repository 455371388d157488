import { callOrderServer, callSales, requests, type Fields } from './backend'
import { sameCode } from '../values/codes'
import { dataOf, listIn, payloadOf, rowsOf, type Maybe } from './reply'

/** The entries of one of the recycling backend's dictionaries. Throws when the read was refused or lost. */
export const readDictionary = async (dicTypeCode: string) =>
  rowsOf(await requests.recycling<{ dName: string }[]>('baseWeb/queryBaseDictByDicTypeCode', { dicTypeCode }))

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

/**
 * The entries of one of the sales backend's dictionaries. Throws when the read was refused or lost.
 *
 * @param more further fields, such as the `keyName` of a search
 */
export const queryDicList = async (dicGroupCode: string, more?: Fields) =>
  rowsOf(await callSales<VisitDictEntry[]>('/vlmVisit/queryDicList', { dicGroupCode, ...more }, 'GET'))

export interface DictRow {
  code: string
  name: string
}

/** Its keys begin with a small or a capital letter. */
interface OrderDictRow {
  dCode?: string | number
  dName?: string
  DCode?: string | number
  DName?: string
}

const rowOf = (row: OrderDictRow): DictRow => ({
  code: String(row.dCode ?? row.DCode ?? ''),
  name: row.dName ?? row.DName ?? '',
})

/** The entries of one of the order server's dictionaries. Throws when the read was refused or lost. */
export async function queryBaseDictList(dicTypeCode: string, paging?: Fields): Promise<DictRow[]> {
  const call = { dicTypeCode, ...paging }
  const reply = await callOrderServer<{ dataKey?: Maybe<OrderDictRow[]> }>('auto.frame.base', 'queryBaseDictList', call)
  // As with `rowsOf`, entries count under any code.
  const rows = listIn(payloadOf(reply)?.dataKey)
  return (rows.length ? rows : listIn(dataOf(reply)?.dataKey)).map(rowOf)
}

/** As `queryBaseDictList`, for the dictionaries that come whole. */
export const queryBaseDictListByDicTypeCode = async (dicTypeCode: string) =>
  rowsOf(
    await callOrderServer<OrderDictRow[]>('auto.frame.base', 'queryBaseDictListByDicTypeCode', { dicTypeCode }),
  ).map(rowOf)

/** The name behind a code: the last row counts. None for a code that is not listed; the code itself without a list. */
export const nameOfCode = (rows: DictRow[] | undefined, code: unknown) =>
  rows ? (rows.filter(row => sameCode(row.code, code)).at(-1)?.name ?? '') : String(code ?? '')
