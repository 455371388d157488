import { nextId } from '../oldBatteries/fields'
import type { World } from '../practice'
import type { Supplier } from './records'

export const supplierOf = ({ reports }: World, recordId: string | undefined) =>
  reports.suppliers.find(supplier => supplier.recordId === recordId)

/** An owner's suppliers, the newest first; the text is looked for in name, contact and phone number. */
export const suppliersOf = ({ reports }: World, ownerId: string | undefined, text = '') =>
  reports.suppliers.filter(
    ({ ownerId: owner, recordName, dgContactName, dgMobile }) =>
      owner === ownerId && [recordName, dgContactName, dgMobile].some(field => field.includes(text)),
  )

export const settlementAccountsOf = ({ reports }: World, supplierId: string) =>
  reports.settlementAccounts[supplierId] ?? []

/** One that is added in the app has no number and no account of its own. */
export function addSupplier(
  { reports }: World,
  fields: Omit<Supplier, 'recordId' | 'recordNo' | 'sysPlatForm' | 'ktVLM' | 'saleChannel'>,
) {
  // An id that orders still name is not given again.
  const named = reports.orders.flatMap(order => order.entries.map(entry => entry.supplierId))
  const recordId = nextId([...reports.suppliers.map(each => each.recordId), ...named], 840001)
  const supplier = { ...fields, recordId, recordNo: '', sysPlatForm: 'FQDWD', ktVLM: '0', saleChannel: '' }
  reports.suppliers.unshift(supplier)
  return supplier
}

export function removeSupplier({ reports }: World, recordId: string) {
  reports.suppliers = reports.suppliers.filter(supplier => supplier.recordId !== recordId)
}
