import { watch } from 'vue'
import { usePage } from '@/app/page'
import { sameCode } from '@/common/values/codes'
import { countForVisit } from '../inventory/handOvers'
import type { VisitCustomer } from '../visits/records'
import { textOf } from '../visits/texts'
import type { Visit } from '../visits/visit'
import type { DealerLink } from './dealerLink'

/** The count of the visited customer's stock, which a page of its own takes. Gives what opens that page. */
export function useStockCount(
  { user_id, user_record_name }: VisitCustomer,
  form: { link: DealerLink; inventoryNo: string; krGoodsInventory: string },
  { record, isSignedIn }: Pick<Visit, 'record' | 'isSignedIn'>,
) {
  const { openPage, onShow, onClose } = usePage()
  const visitNo = () => record.value.visitNo

  function takeCount() {
    if (!visitNo()) return
    const count = countForVisit.take()
    if (!count?.id || !sameCode(count.for, visitNo())) return
    form.inventoryNo = String(count.id)
    form.krGoodsInventory = textOf(count.totalCount)
  }
  onShow(takeCount)
  // After a reload the visit is known later.
  watch(visitNo, takeCount)
  onClose(() => countForVisit.clear())

  return function toInventory() {
    if (!isSignedIn('请先进行签到!')) return
    openPage('/customerVisit/pages/inventory/addInventory', {
      type: 2,
      info: JSON.stringify({ userDealerNcNo: form.link.code, user_id, user_record_name }),
      ckcjId: form.inventoryNo,
      visitNo: visitNo(),
    })
  }
}
