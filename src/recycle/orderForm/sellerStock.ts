import { watch } from 'vue'
import { useRecord } from '@/common/records/record'
import { sideRead } from '@/common/records/sideRead'
import { isSet } from '@/common/values/codes'
import { exact, fixed } from '@/common/values/numbers'
import { readUsableStock } from '../orders/calls'
import { usableStock } from '../orders/lines'
import { sellsFromStock } from '../orders/states'
import type { OrderForm } from './form'

/** What the chosen seller still has of each type, where it sells from a stock that is kept in the books. */
export function useSellerStock({ entered, partyId }: OrderForm) {
  const applies = () => sellsFromStock(entered.party?.sys_platform)
  const record = useRecord(async () => (applies() && isSet(partyId()) ? readUsableStock(partyId()) : []), {
    reloadOnShow: true,
  })
  watch(partyId, () => (record.data.value = undefined), { flush: 'sync' })

  /** Nothing where no stock limits the seller, or while it is not known. */
  const kilogramsOf = (type: string) =>
    applies() && record.data.value ? fixed(usableStock(type, record.data.value)) : undefined

  const side = sideRead(record, '可用库存')
  return {
    applies,
    side,
    problem: () => (applies() ? side.problem() : undefined),
    kilogramsOf,
    /** What a line's stock row reads; nothing where there is no such row. */
    textOf(type: string) {
      if (!applies()) return undefined
      const kilograms = kilogramsOf(type)
      return kilograms && exact(kilograms).eq(0) ? '暂无库存' : (kilograms ?? '--')
    },
  }
}
