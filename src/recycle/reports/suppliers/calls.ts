import type { Change } from '@/common/records/action'
import { requests } from '@/common/requests/backend'
import { sameCode } from '@/common/values/codes'
import { needed } from '@/common/requests/failure'
import { dataOf, pageOf } from '@/common/requests/reply'
import { sessionUser } from '@/common/session/current'
import { ownUserId } from '../../account'
import { ownerOfSuppliers, supplierOwner } from '../actor'
import type { Id, ManagedSupplier } from '../records'

export interface SupplierRecord {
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
    await requests.doPostRecycle<ManagedSupplier[]>(
      'reportOrderService/queryJJZYDListByManagerId',
      { keyName: keyName ?? '', page, limit, ...supplierOwner() },
      'get',
    ),
  )

export const readSupplier = async (recordId: Id) =>
  dataOf(
    await requests.doPostRecycle<SupplierRecord>(
      '/reportOrderService/querySupplierInfo',
      { recordId, sysPlatform: supplierOwner().sysPlatform },
      'get',
    ),
  )

export const addSupplier = (supplier: () => NewSupplier): Change => ({
  send: () => requests.doPostRecycle('reportOrderService/addFqdwdSupplierInfo', { ...supplier() }),
  maybeDone: '网络异常，供应商可能已添加，请先到供应商列表查看',
})

export const deleteSupplier = (recordId: Id): Change => ({
  key: ['deleteSupplier', recordId],
  send: () =>
    requests.doPostRecycle('reportOrderService/deleteFqdwdSupplierInfo', {
      recordId: needed(recordId, '未找到该供应商'),
      fqdwdCreatedUserId: ownerOfSuppliers(),
      userId: sessionUser()?.userId || ownUserId(),
    }),
  async isDone() {
    const { rows, total } = await readSuppliers('', 1, 999)
    // Only a list that is known to be complete shows that one is gone.
    return sameCode(total, rows.length) && !rows.some(row => sameCode(row.recordId, recordId))
  },
})
