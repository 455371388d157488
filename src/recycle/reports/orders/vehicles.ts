import { computed, watch, type Ref } from 'vue'
import { fillIn, useDraft, useKept } from '@/common/forms/draft'
import { emptyVehicle, tooManyVehicles } from '../form/vehicles'
import { hasRoom } from '../form/lines'
import { driversOf, sentDriver, type ReportDriverLine, type ReportOrderDetail } from '../records'
import { isOpen } from './rights'

const textOf = (vehicle: ReportDriverLine) => JSON.stringify(sentDriver(vehicle))

/**
 * The vehicles of an order's first entry with what the user has changed, which undoes nothing that a colleague saves
 * meanwhile. Only a new vehicle can be typed into. An open order without any starts with a card.
 */
export function useVehicles(detail: Ref<ReportOrderDetail | undefined>) {
  const draft = useDraft('vehicles', { added: [] as ReportDriverLine[], removed: [] as string[] })
  /** The new ones of each try that has no answer: nobody knows whether they have arrived. */
  const sent = useKept('sent vehicles', { texts: [] as string[] })
  const saved = computed(() => driversOf(detail.value?.orderSuppliersList[0]).map(sentDriver))
  const staying = computed(() => {
    const removed = [...draft.removed]
    return saved.value.filter(vehicle => {
      const at = removed.indexOf(textOf(vehicle))
      if (at >= 0) removed.splice(at, 1)
      return at < 0
    })
  })

  watch(detail, loaded => {
    if (!loaded?.orderSuppliersList.length || !isOpen(loaded.reportOrder)) return
    // A new one that has arrived unnoticed is among the saved ones by now, also if it was corrected or deleted since.
    const stored = saved.value.map(textOf)
    const added = draft.added.map(textOf)
    draft.removed.push(...sent.texts.filter(text => stored.includes(text) && !added.includes(text)))
    sent.texts = sent.texts.filter(text => !stored.includes(text))
    draft.added = draft.added.filter(vehicle => !stored.includes(textOf(vehicle)))
    if (stored.length || draft.added.length) return
    fillIn(draft, () => (draft.added = [emptyVehicle()]))
  })

  const all = computed(() =>
    detail.value && isOpen(detail.value.reportOrder) ? [...staying.value, ...draft.added] : saved.value,
  )
  const isNew = (vehicle: ReportDriverLine) => draft.added.includes(vehicle)
  return {
    all,
    isNew,
    /** Sends them. Answered, they have arrived and the page leaves, or they were refused. */
    async whileOut<Answer>(send: () => Promise<Answer>) {
      const before = sent.texts
      sent.texts = [...before, ...draft.added.map(textOf)]
      const answer = await send()
      sent.texts = before
      return answer
    },
    /** At the end. Gives false when there is no room. */
    add: () => hasRoom(all.value, tooManyVehicles) && draft.added.push(emptyVehicle()) > 0,
    remove(vehicle: ReportDriverLine) {
      if (isNew(vehicle)) draft.added = draft.added.filter(other => other !== vehicle)
      else draft.removed.push(textOf(vehicle))
    },
  }
}

export type Vehicles = ReturnType<typeof useVehicles>
