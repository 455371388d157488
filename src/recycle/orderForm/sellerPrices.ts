import { watch } from 'vue'
import { usePage } from '@/app/page'
import { useRecord } from '@/common/records/record'
import { sideRead } from '@/common/records/sideRead'
import { quietly } from '@/common/requests/quietly'
import { readSellerPrices } from '../units/calls'
import type { OrderForm } from './form'

/** Reads what the chosen seller is paid, which the form then finds in its party. */
export function useSellerPrices({ entered, partyId, setsPrices }: OrderForm) {
  const record = useRecord(
    async () => {
      const party = entered.party!
      const priceList = await readSellerPrices(party)
      if (party === entered.party) entered.party = { ...party, priceList }
      return priceList
    },
    { lazy: true },
  )

  /** The chooser hands a seller on without its prices when they were refused. */
  const applies = () => !setsPrices && Boolean(entered.party && !entered.party.priceList)
  watch(
    () => applies() && partyId(),
    sellerId => {
      record.data.value = undefined
      if (sellerId) void record.reload()
    },
    { immediate: true },
  )

  // A form that was left open overnight would go on with yesterday's prices.
  usePage().onShow(first => {
    if (!first && !setsPrices && entered.party?.priceList) void quietly(record.read())
  })

  const side = sideRead(record, '回收价格')
  return { applies, side, problem: () => (applies() ? side.problem() : undefined) }
}
