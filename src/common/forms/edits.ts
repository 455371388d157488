import { computed, reactive } from 'vue'
import { useDraft } from './draft'

/**
 * The form of a stored record. Only what the user has changed is kept, and lies over the record: one that comes late, or
 * is read anew before it is saved, overwrites no entry, and nothing that a colleague has changed meanwhile is put back.
 *
 * @param stored gives all entries of the form, also while there is no record
 */
export function useEdits<Entries extends object>(stored: () => Entries) {
  const edits = useDraft<Partial<Entries>>('edits', {})
  const base = computed(stored)
  const names = Object.keys(base.value) as (keyof Entries)[]
  const entry = (name: keyof Entries) =>
    computed({ get: () => edits[name] ?? base.value[name], set: value => void (edits[name] = value) })
  const entries: object = Object.fromEntries(names.map(name => [name, entry(name)]))
  const form = reactive(entries) as Entries

  return { form, edits, isEdited: () => names.some(name => form[name] !== base.value[name]) }
}
