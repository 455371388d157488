import { usePage } from '@/app/page'
import { useAction } from '@/common/records/action'
import { usePagedList } from '@/common/records/pagedList'
import { useRecord } from '@/common/records/record'
import { readAddresses } from '../addresses/calls'
import { readCustomerVisits } from '../visits/calls'
import { afterLastSave } from '../visits/saveQueue'
import { readCustomer, readCustomerOrders, readSuppliers, unlinkSupplier } from './calls'
import { linkIdOf, type SupplierRow } from './records'

/** A customer and the four lists of its tabs, each read by itself. */
export function useCustomerDetail(dealerId: string) {
  const listOf = <Row>(read: (dealerId: string) => Promise<Row[]>) =>
    usePagedList<Row>({ load: async () => (dealerId ? read(dealerId) : []), whole: true, reloadOnShow: true })

  const record = useRecord(async () => (dealerId ? readCustomer(dealerId) : undefined), { reloadOnShow: true })
  const suppliers = listOf(readSuppliers)
  const visits = listOf(readCustomerVisits)
  // A visit that was just left may still be saving.
  usePage().onShow(() => afterLastSave(visits.refresh))

  const action = useAction(suppliers.refresh)
  const unlink = (supplier: SupplierRow) =>
    action.run({
      ...unlinkSupplier(dealerId, linkIdOf(supplier)),
      ask: '是否删除该供货商',
      overlay: '删除中',
      done: '删除成功',
      then: suppliers.restart,
    })

  return {
    record,
    suppliers,
    addresses: listOf(readAddresses),
    visits,
    orders: listOf(readCustomerOrders),
    unlink,
  }
}
