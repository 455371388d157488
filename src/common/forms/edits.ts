import { computed, reactive } from 'vue'
import { isSame } from '../values/codes'
import { useDraft } from './draft'

/**
 * The form of a stored record. Only what the user has changed is kept, and lies over the record: one that comes late, or
 * is read anew before it is saved, overwrites no entry, and nothing that a colleague has changed meanwhile is put back.
 *
 * @param edits what the user has changed
 * @param stored gives all entries of the form, also while there is no record
 * @param together entries that mean nothing by themselves, such as the parts of a place: who changes one has chosen all
 */
export function editsOver<Entries extends object>(
  edits: () => Partial<Entries>,
  stored: () => Entries,
  together: readonly (keyof Entries)[] = [],
) {
  const base = computed(stored)
  const names = Object.keys(base.value) as (keyof Entries)[]
  const entry = (name: keyof Entries) =>
    computed({
      get: () => edits()[name] ?? base.value[name],
      set(value) {
        const rest = together.includes(name) ? together : []
        Object.assign(edits(), Object.fromEntries(rest.map(part => [part, form[part]])), { [name]: value })
      },
    })
  const form = reactive(Object.fromEntries(names.map(name => [name, entry(name)]))) as object as Entries

  return {
    form,
    isEdited: () => names.some(name => !isSame(form[name], base.value[name])),
    /** These entries are stored now: they are no edits any more, unless they were changed since. */
    settle(sent: Entries) {
      for (const name of names) if (isSame(edits()[name], sent[name])) delete edits()[name]
    },
  }
}

/** The same for the form of a page, which keeps the edits and asks before they are lost. */
export function useEdits<Entries extends object>(stored: () => Entries, together?: readonly (keyof Entries)[]) {
  const edits = useDraft<Partial<Entries>>('edits', {})
  return { edits, ...editsOver(() => edits, stored, together) }
}
