import { watch, type Ref } from 'vue'
import { markSaved, useDraft } from '@/common/forms/draft'
import { driversOf, sentDriver, type ReportDriverLine, type ReportOrderDetail } from '../records'
import { isOpen } from '../rights'
import { vehiclesText } from './calls'

/** Only a vehicle that was added on the page can be typed into. */
export type Vehicle = ReportDriverLine & { type?: 'add' }

export const newVehicle = (): Vehicle => ({ ...sentDriver(), type: 'add' })

/** The vehicles of an order's first entry as the user has changed them. An open order without any starts with a card. */
export function useVehicleDraft(detail: Ref<ReportOrderDetail | undefined>) {
  const draft = useDraft('vehicles', { basis: '', vehicles: [] as Vehicle[] })

  watch(detail, loaded => {
    const entry = loaded?.orderSuppliersList[0]
    if (!loaded || !entry) return
    const stored = driversOf(entry)
    const open = isOpen(loaded.reportOrder)
    const basis = vehiclesText(stored)
    // A draft counts only for the vehicles it began with: it must not undo what was saved in the meantime.
    if (open && draft.basis === basis) return
    draft.basis = basis
    draft.vehicles = open && !stored.length ? [newVehicle()] : stored.map(sentDriver)
    // Whoever taps while the order loads has entered nothing.
    markSaved(draft)
  })
  return draft
}
