import { computed, ref, toRefs } from 'vue'
import { usePage } from '@/app/page'
import { useKept } from '@/common/forms/draft'
import { isSet } from '@/common/values/codes'
import { useRecord, type LoadedRecord } from '@/common/records/record'
import { readCustomer } from '../customers/calls'
import { salesText } from '../customers/texts'
import { orderingVisit } from '../telephone/handOvers'
import { readVisit } from './calls'
import { visitToBe } from './entries'
import { isFinished, type StoreVisitRecord } from './records'

/**
 * The visit that the query names, else the customer's open one, else the customer as a visit yet to begin. What the
 * page knows of its ids and its state stands here alone.
 */
export function useLoadedVisit() {
  const { query, onShow } = usePage<{ id: string; visitId: string }>()
  /** Empty before the sign-in. */
  const { visitId } = toRefs(useKept('visit', { visitId: salesText(query.visitId) }))
  /** The sign-out counts at once, also when the record can't be read after it. */
  const isSignedOut = ref(false)
  /** Counts the saves that were stored: a reply that was asked for before the last one holds older values. */
  const saves = ref(0)

  onShow(orderingVisit.clear)

  async function find() {
    if (visitId.value) return readVisit(visitId.value)
    const dealerId = salesText(query.id)
    const customer = dealerId ? await readCustomer(dealerId) : undefined
    if (!isSet(customer?.visitId)) return customer && visitToBe(customer, dealerId)
    const open = salesText(customer?.visitId)
    const visit = await readVisit(open)
    if (visit) visitId.value = open
    return visit
  }

  const record: LoadedRecord<{ visit: StoreVisitRecord; savesBefore: number }> = useRecord(
    async () => {
      const savesBefore = saves.value
      const visit = await find()
      // An empty reply must not take the form away.
      return visit ? { visit, savesBefore } : record.data.value
    },
    { reloadOnShow: true },
  )

  return {
    record,
    /** For what is drawn once the record has come. */
    visit: computed(() => record.data.value!.visit),
    visitId: computed(() => visitId.value),
    finished: computed(() => isSignedOut.value || isFinished(record.data.value?.visit)),
    saves,
    signedIn: (id: string) => void (visitId.value = id),
    signedOut: () => void (isSignedOut.value = true),
  }
}

export type LoadedVisit = ReturnType<typeof useLoadedVisit>
