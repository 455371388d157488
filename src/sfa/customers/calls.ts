import type { Change } from '@/common/records/action'
import { changedRecord } from '@/common/records/recordChange'
import { requests } from '@/common/requests/backend'
import { needed } from '@/common/requests/failure'
import type { ListPage } from '@/common/records/pagedList'
import { removedRow } from '@/common/records/removedRow'
import { anyDataOf, dataOf, listIn, pageOf, rowsOf, type Maybe } from '@/common/requests/reply'
import type { PurchaseOrder } from '@/sfa/orders/purchases'
import type { Spot } from '@/platform/map/map'
import { ownDealerId, ownUserId } from '../cart/buyer'
import { linkIdOf, type CustomerSegment, type SalesDealer, type SupplierRow } from './records'
import { cleaned } from './texts'

/** Without a rep nothing is asked: the backend could take that for everybody's customers. */
async function askCustomers(fields: object): Promise<ListPage<SalesDealer>> {
  const managerId = ownDealerId()
  if (!managerId) return { rows: [] }
  const reply = await requests.sfa<SalesDealer[]>('sfaDealer/querySfaDealerList', { managerId, ...fields })
  const { rows, total } = pageOf(reply)
  return { rows: rows.map(cleaned), total }
}

/** The rep's customers, all at once. */
export const readCustomers = async (dataKey: string) => (await askCustomers({ dataKey })).rows

interface CustomerQuestion extends Spot {
  dataKey: string
  /** Segment codes joined by ",". */
  dealerSubType: string
  dealerClassify: string
  /** When it was entered. */
  startTime: string
  endTime: string
  /** When it was visited. */
  startTime1: string
  endTime1: string
  sorting: string
}

export const readCustomerPage = (question: CustomerQuestion, page: number, limit: number) =>
  askCustomers({ ...question, page, limit })

/** All within 100 km. */
export const readMapCustomers = async (question: CustomerQuestion) =>
  (await askCustomers({ ...question, distance: 100000, page: 1, limit: 9999 })).rows

/** All within 3 km. */
export const readNearbyCustomers = async ({ longitude, latitude }: Spot) =>
  (await askCustomers({ longitude, latitude, distance: 3000 })).rows

export const readNearestCustomers = async ({ longitude, latitude }: Spot) =>
  (await askCustomers({ longitude, latitude, sorting: '1' })).rows.slice(0, 5)

export async function readCustomer(dealerId: string) {
  const record = anyDataOf(await requests.sfa<SalesDealer>('sfaDealer/querySfaDealer', { dealerId }))
  return record && cleaned(record)
}

/** @param largeForm "零售" or "批发"; all segments otherwise */
export const readSegments = async (largeForm?: string) =>
  rowsOf(await requests.sfa<CustomerSegment[]>('common/querySegment', largeForm === undefined ? {} : { largeForm }))

/** A part of a rep's territory. A point is "longitude,latitude"; ";" joins points to a ring, "$" the rings. */
export interface GridArea {
  area_name?: string
  area_center?: string
  area_boundaries?: string
}

export async function readGridAreas() {
  const reply = await requests.sfa<Record<string, Maybe<GridArea[]>>>('common/queryGridByManagerId', {
    managerId: ownDealerId(),
  })
  return Object.values(dataOf(reply) ?? {}).flatMap(group => listIn(group).map(cleaned))
}

/** The suppliers that are linked to a customer. */
export const readSuppliers = async (dealerId: string) =>
  rowsOf(await requests.sfa<SupplierRow[]>('sfaDealer/querySupplierList', { dealerId })).map(cleaned)

interface SupplierQuestion {
  /** A saved customer: it and its suppliers are left out. */
  dealerId?: string
  /** Further ids to leave out, joined by ",". */
  supplierIds: string
  /** The rep's area. */
  cityId: string | number
  dataKey: string
}

export async function readSupplierOffer({ dealerId, ...question }: SupplierQuestion, page: number, limit: number) {
  const reply = await requests.sfa<SupplierRow[]>('sfaDealer/selectSupplierList', {
    ...(dealerId && { dealerId }),
    ...question,
    page,
    limit,
  })
  const { rows, total } = pageOf(reply)
  return { rows: rows.map(cleaned), total }
}

export function linkSuppliers(dealerId: string, suppliers: SupplierRow[]): Change {
  const ids = [...new Set(suppliers.map(({ dealer_id }) => String(dealer_id)))]
  return {
    record: changedRecord({
      name: `suppliers of ${dealerId}`,
      entered: { ids },
      read: async () => ({ linked: (await readSuppliers(dealerId)).map(({ dealer_id }) => String(dealer_id)).sort() }),
      isDone: ({ linked }) => ids.every(id => linked.includes(id)),
    }),
    send: () =>
      requests.sfa('sfaDealer/queryRelevanceSupplier', {
        dealerId,
        supplierIds: ids.join(','),
        userId: needed(ownUserId()),
      }),
  }
}

export const unlinkSupplier = (dealerId: string, linkId: string): Change => ({
  record: removedRow(
    `supplier link ${linkId}`,
    () => readSuppliers(dealerId),
    supplier => linkIdOf(supplier) === linkId,
  ),
  send: () => requests.sfa('sfaDealer/delectSfaDealerRela', { userId: needed(ownUserId()), relaId: linkId }),
})

/** The orders that the rep has taken for a customer. */
export const readCustomerOrders = async (dealerId: string) =>
  rowsOf(await requests.sfa<PurchaseOrder[]>('order/orderListVLM', { managerId: ownDealerId(), dealerId })).map(cleaned)
