import type { Change } from '@/common/records/action'
import { changedRecord, setsOnly } from '@/common/records/recordChange'
import { requests, type Fields } from '@/common/requests/backend'
import { daysAgo } from '@/common/values/dates'
import { readPriceList } from '@/common/trade/priceList'
import type { PriceRuleRow } from '@/common/values/prices'
import { rowsOf } from '@/common/requests/reply'
import {
  companyId,
  isDirectRecycler,
  isTransferPoint,
  ownCompanyId,
  recyclingUserId,
} from '@/common/session/recyclingAccount'
import { digestOf, type PriceEditRow, type PriceKind } from './editRows'
import { priceQueryType } from './prices'

/** The prices of a unit that are in force; see `priceQueryType`. */
export const readPricesInForce = (recordId: string, queryType: string, more: Fields = {}) =>
  readPriceList({ queryType, recordId, gpPrcie: 'gpPrcie', gpEffectiveStatus: 1, ...more })

/** The prices at which a unit buys. */
export const readUnitPrices = async (recordId: string) =>
  rowsOf(await requests.recycling<PriceRuleRow[]>('BaseRecordInfoService/queryRecordPrice', { recordId }))

/** The standard list belongs to a manager, every other one to a company. */
function readPublished(queryType: string, when: Fields) {
  const owner = queryType === '2' ? { managerUserId: recyclingUserId() } : { managerUserId: '', recordId: companyId() }
  return readPriceList({ queryType, ...owner, gpUserType: 0, ...when })
}

/** What the publishing page starts from: the prices in force, or on a day without any those of the day before. */
export async function readPricesToPublish() {
  const rows = await readPublished(priceQueryType('company', 'direct', 'transferPoint'), { gpEffectiveStatus: 1 })
  if (rows.length) return { rows, isNewDay: false }
  const before = await readPublished(priceQueryType('direct', 'transferPoint'), { gpEffectiveDate: daysAgo(1) })
  return { rows: before, isNewDay: true }
}

/** Replaces the whole list of its kind. */
const sendPrices = (owner: Fields, kind: PriceKind, rows: PriceEditRow[]) =>
  requests.recycling('BaseRecordInfoService/udpateRecordPrice', {
    ...owner,
    userType: kind,
    priceInfo: JSON.stringify(rows),
  })

/** @param rows the list as it stands when it goes out */
export const saveOwnPrices = (kind: PriceKind, rows: () => PriceEditRow[]): Change => ({
  record: setsOnly(`own prices ${kind}`, 'forms'),
  send: () => sendPrices({ recordId: ownCompanyId() }, kind, rows()),
})

/**
 * @param shown the list that it replaces: another one that a colleague has published meanwhile stays
 * @param read gives the list of this kind as it stands
 */
export function publishPrices(
  kind: PriceKind,
  rows: PriceEditRow[],
  shown: PriceEditRow[],
  read: () => Promise<PriceEditRow[]>,
): Change {
  const sysPlatform = isTransferPoint() ? 'JZZYD' : isDirectRecycler() && 'ZYHSS'
  return {
    record: changedRecord({
      // Each day has a list of its own, often with the prices of the day before.
      name: `prices ${kind} published on ${daysAgo(0)}`,
      entered: 'nothing',
      read: async () => ({ prices: digestOf(await read()) }),
      shown: { prices: digestOf(shown) },
      isDone: ({ prices }) => prices === digestOf(rows),
    }),
    send: () => sendPrices(sysPlatform ? { recordId: ownCompanyId(), sysPlatform } : { recordId: 0 }, kind, rows),
  }
}
