import { computed } from 'vue'
import { useDraft } from '@/common/forms/draft'
import type { SupplierRow } from '../customers/records'
import type { CustomerEntries } from './entries'

const idOf = (row: SupplierRow) => String(row.dealer_id)

/**
 * The suppliers and the display photos of a customer, which are saved as whole lists. Only what was added, replaced or
 * taken away here is kept, so that nothing is put back that a colleague has changed meanwhile.
 */
export function useLists(stored: () => CustomerEntries) {
  const changes = useDraft('lists', {
    /** By the supplier's id; null for one that was taken away. */
    suppliers: {} as Record<string, SupplierRow | null>,
    /** By its slot. */
    photos: {} as Record<number, string>,
  })

  const suppliers = computed(() => [
    ...stored().dealerRelas.filter(row => !(idOf(row) in changes.suppliers)),
    ...Object.values(changes.suppliers).filter(row => row !== null),
  ])
  const isLinked = (row: SupplierRow) => suppliers.value.some(other => idOf(other) === idOf(row))

  const photos = computed({
    get: () => stored().photos.map((id, slot) => changes.photos[slot] ?? id),
    set: ids => ids.forEach((id, slot) => id !== photos.value[slot] && (changes.photos[slot] = id)),
  })

  return {
    suppliers,
    addSuppliers(rows: SupplierRow[]) {
      for (const row of rows) if (!isLinked(row)) changes.suppliers[idOf(row)] = row
    },
    removeSupplier: (row: SupplierRow) => void (changes.suppliers[idOf(row)] = null),
    photos,
  }
}
