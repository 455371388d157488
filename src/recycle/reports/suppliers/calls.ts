/*
 * Lists, reads, adds and deletes the session's suppliers. Reads go out at once, while adding and
 * deleting only build a `Change`, with `send` for the request and `record` to find the supplier in
 * the list. Both records read through `readAllSuppliers`, which calls `readSuppliers` with an
 * empty search, so a search typed by the user can't hide the row they look for.
 */
import type { Change } from '@/common/records/action'
import { addedRow } from '@/common/records/addedRow'
import { removedRow } from '@/common/records/removedRow'
import { wholeList } from '@/common/records/wholeList'
import { requests } from '@/common/requests/backend'
import { sameCode } from '@/common/values/codes'
import { needed } from '@/common/requests/failure'
import { dataOf, pageOf } from '@/common/requests/reply'
import { sessionUser } from '@/common/session/current'
import { ownUserId } from '@/common/session/recyclingAccount'
import { supplierOwner, supplierOwnerId } from '../actor'
import type { Id, ManagedSupplier } from '../records'

interface SupplierRecord {
  recordName?: string
  /** "1" when the supplier has an account of its own. */
  ktVLM?: Id
  saleChannel?: string
  dgContactName?: string
  dgMobile?: string
  /** Province, city and district as one text. */
  areaAddress?: string
  dgAddress?: string
  managerTrueName?: string
}

/**
 * The fixed values are literal types, so another value doesn't compile. `ktVLM` is thus never the
 * "1" of a supplier with its own account.
 */
export interface NewSupplier {
  supplierName: string
  ktVLM: '0'
  saleChannel: ''
  contactName: string
  contactMobile: string
  areaId: Id
  address: string
  sysPlatform: 'JZZYD'
  managerId: Id
  managerName: string
  managerAreaId: Id
  fqdwdCreatedUserId: Id
}

/** One page of the session's suppliers, searched by name, contact or number. It fits `usePagedList` as its `load`. */
export const readSuppliers = async (keyName: string | undefined, page: number, limit: number) =>
  pageOf(
    await requests.recycling<ManagedSupplier[]>(
      'reportOrderService/queryJJZYDListByManagerId',
      { keyName: keyName ?? '', page, limit, ...supplierOwner() },
      { verb: 'GET' },
    ),
  )

export const readSupplier = async (recordId: Id) =>
  dataOf(
    await requests.recycling<SupplierRecord>(
      '/reportOrderService/querySupplierInfo',
      { recordId, sysPlatform: supplierOwner().sysPlatform },
      { verb: 'GET' },
    ),
  )

const readAllSuppliers = () => wholeList((page, limit) => readSuppliers('', page, limit))

/** @param supplier is made as the request goes out */
export function addSupplier(supplier: () => NewSupplier): Change {
  // The new supplier's id isn't known beforehand, so the row is recognised by name and contact
  // number together. `supplier()` is called again for each row, so the comparison follows what it
  // returns at that moment.
  function isThisOne({ recordName, dgMobile }: ManagedSupplier) {
    const { supplierName, contactMobile } = supplier()
    return recordName === supplierName && sameCode(dgMobile, contactMobile)
  }
  return {
    record: addedRow({
      name: 'new supplier',
      listedOn: '/recycle/pages/tabBar/batteryGys/batteryGysList',
      readRows: readAllSuppliers,
      idOf: row => row.recordId,
      isThisOne,
    }),
    send: () => requests.recycling('reportOrderService/addFqdwdSupplierInfo', { ...supplier() }),
  }
}

export const deleteSupplier = (recordId: Id): Change => ({
  record: removedRow(`supplier ${recordId}`, readAllSuppliers, row => sameCode(row.recordId, recordId)),
  // The ids are worked out when the request is made, not when the `Change` is built. An empty
  // session user id counts as missing and gives way to `ownUserId()`.
  send: () =>
    requests.recycling('reportOrderService/deleteFqdwdSupplierInfo', {
      recordId: needed(recordId, '未找到该供应商'),
      fqdwdCreatedUserId: supplierOwnerId(),
      userId: sessionUser()?.userId || ownUserId(),
    }),
})
