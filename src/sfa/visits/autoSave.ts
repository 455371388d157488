import { computed, reactive, shallowRef, watch, watchEffect, type Ref } from 'vue'
import { usePage } from '@/app/page'
import { showToast } from '@/app/ui'
import { useAction } from '@/common/records/action'
import { problemOf } from '@/common/forms/checks'
import { useDraft, useLastingDraft } from '@/common/forms/draft'
import { editsOver } from '@/common/forms/edits'
import { sameSession } from '@/common/session/current'
import type { BrandEntry } from '../customerForm/brands'
import { salesText } from '../customers/texts'
import { saveVisit } from './calls'
import { entriesOfVisit, fieldsOfVisit, figureChecks, figures, isMalformed, type VisitEntries } from './entries'
import type { LoadedVisit } from './loadedVisit'
import { inTurn } from './saveQueue'

type Name = keyof VisitEntries

/**
 * The form of a visit: what the backend holds, and over it the edits that are not saved yet. A reply replaces only the
 * former; the edits stay, also over a reload and after the page was left, until a save has stored them.
 */
export function useAutoSave(
  { record, visit, visitId, finished, saves }: LoadedVisit,
  dictionary: Ref<BrandEntry[] | undefined>,
) {
  const { onOpen, onHide, onClose } = usePage()
  const action = useAction()
  const isOwnSession = sameSession()
  const dealerId = salesText(visit.value.dealer_id)

  const stored = shallowRef(entriesOfVisit(visit.value))
  watch(record.data, now => {
    if (now?.savesBefore === saves.value) stored.value = entriesOfVisit(now.visit)
  })

  const empty = { visitId: '', edits: {} as Partial<VisitEntries> }
  // By customer, since edits begin before there is a visit: without one they end with the page, and "back" asks. A
  // finished visit has none.
  const draft = finished.value
    ? reactive(empty)
    : useLastingDraft(`visit to ${dealerId}`, empty, () => Boolean(visitId.value) && edited().length > 0)
  const edited = (): Name[] => Object.keys(draft.edits) as Name[]
  const unstored = useDraft('entries without a visit', { names: [] as Name[] })
  watchEffect(() => (unstored.names = visitId.value ? [] : edited()))
  onOpen(() => {
    if (!draft.visitId) draft.edits = {}
  })
  watch(
    [visitId, finished],
    () => {
      if (finished.value || (draft.visitId && draft.visitId !== visitId.value)) draft.edits = {}
      draft.visitId = visitId.value
    },
    { immediate: true, flush: 'sync' },
  )

  /** Its lists and its brand are replaced, not changed in place. */
  const { form, settle } = editsOver(
    () => draft.edits,
    () => stored.value,
  )
  const values = computed<VisitEntries>(() => ({ ...form }))

  function markSaved(sent: VisitEntries) {
    saves.value++
    stored.value = sent
    settle(sent)
  }

  let isWaiting = false
  let isHeld = false
  const isDue = () => Boolean(visitId.value) && !isHeld && !finished.value && edited().length > 0

  async function send() {
    isWaiting = false
    if (!isDue() || !isOwnSession()) return
    const sent = { ...values.value }
    // A figure may be half typed when its turn comes.
    for (const name of figures) if (isMalformed(sent[name])) sent[name] = stored.value[name]
    await action.run({
      ...saveVisit({ dealerId, visitId: visitId.value }, fieldsOfVisit(sent, dictionary.value)),
      // The sign-out sends everything again, and tells its refusal.
      refused() {},
      then: () => markSaved(sent),
    })
  }

  /** One save waits at most, and takes the values as they are when its turn comes. */
  function save() {
    if (isWaiting || !isDue()) return
    isWaiting = true
    void inTurn(send)
  }

  /** For the sign-out, which carries the whole form: no save goes out before it, and none is lost when it fails. */
  async function holdSaves(during: () => Promise<unknown>) {
    if (isHeld) return
    isHeld = true
    await during().finally(() => (isHeld = false))
    save()
  }

  function figuresPass() {
    const problem = problemOf(figureChecks(values.value))
    if (!problem) return true
    // The rep is in the next field by now.
    showToast(problem)
    const malformed = figures.find(name => isMalformed(form[name]))
    if (malformed) form[malformed] = ''
    return false
  }

  /** Leaving the page is leaving the field. */
  function saveRest() {
    const others = edited().filter(name => !figures.some(figure => figure === name))
    if (others.length === edited().length || figuresPass() || others.length) save()
  }
  onHide(saveRest)
  onClose(saveRest)

  return { dealerId, form, values, save, holdSaves, markSaved, figureLeft: () => figuresPass() && save() }
}
