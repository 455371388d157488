import { computed, ref } from 'vue'
import { usePage } from '@/app/page'
import { showDialog, showToast } from '@/app/ui'
import { useAction } from '@/common/records/action'
import { passes } from '@/common/forms/checks'
import { locate } from '@/common/forms/place'
import { unlessRefused } from '@/common/requests/quietly'
import type { LoadedRecord } from '@/common/records/record'
import { toggleBrand, type BrandEntry } from '../customerForm/brands'
import { salesText } from '../customers/texts'
import { visitInfo } from '../telephone/handOvers'
import { inTurn, useAutoSave } from './autoSave'
import { isInDistance, noShopPosition, signIn, signOut } from './calls'
import { fieldsOf, signOutChecks, type VisitEntries } from './entries'
import type { LoadedVisit } from './loadedVisit'
import { isFinished } from './records'

const farAway = { title: '提示', text: '当前不在签退范围(1km内)，是否确定签退', confirmText: '离店签退' }

/** What a rep does on a visit whose record has come. */
export function useVisit(loaded: LoadedVisit, { data: dictionary }: LoadedRecord<BrandEntry[]>) {
  const { record, visitId } = loaded
  const { openPage } = usePage()
  const action = useAction()

  const visit = computed(() => record.data.value!.visit)
  const dealerId = salesText(visit.value.dealer_id)
  /** The sign-out counts at once, also when the record can't be read after it. */
  const signedOut = ref(false)
  const finished = computed(() => signedOut.value || isFinished(visit.value))
  const { form, values, save, markSaved, figureLeft } = useAutoSave(loaded, { dealerId, dictionary, finished })

  /** Tells the rep when it has not signed in. */
  function isSignedIn() {
    if (!visitId.value) showToast('还未进店签到，请先进店签到')
    return Boolean(visitId.value)
  }

  /** For the controls that save at once. */
  function enter(change: Partial<VisitEntries>) {
    Object.assign(form, change)
    save()
  }

  function inShop() {
    if (visitId.value) return showToast('已签到')
    return action.run({
      ...signIn(dealerId, fieldsOf(values.value, dictionary.value), found => (visitId.value = found)),
      overlay: '签到中',
      then(stored) {
        visitId.value ||= salesText(stored?.visitId)
        showToast('签到成功')
        void record.reload()
      },
      async refused({ message }) {
        if (message !== noShopPosition) showToast(message)
        else if (await showDialog({ title: '提示', text: message, confirmText: '去维护' }))
          openPage('/sfa/pages/customerList/customerAdd', { dealerId })
      },
    })
  }

  async function outShop() {
    if (!passes([[!visitId.value, '还未进店签到'], ...signOutChecks(values.value, dictionary.value)])) return
    const sent = values.value
    let found: Awaited<ReturnType<typeof findPlace>>
    await action.read({ load: findPlace, overlay: '定位中', then: place => (found = place) })
    if (!found) return
    const change = signOut({ dealerId, visitId: visitId.value }, fieldsOf(sent, dictionary.value), found.place)
    await action.run({
      ...change,
      send: () => inTurn(change.send),
      ask: found.isNear ? undefined : farAway,
      overlay: '签退中',
      then(_, reply) {
        // After a lost answer only the record knows which values were stored.
        if (reply) markSaved(sent)
        signedOut.value = true
        showToast('离店签退成功')
        void record.reload()
      },
    })
  }

  async function findPlace() {
    const place = await locate()
    return place && { place, isNear: await unlessRefused(isInDistance(dealerId, place)) }
  }

  function addOrder() {
    if (!isSignedIn()) return
    const { dealer_name, dealer_address } = visit.value
    visitInfo.set({ dealer_id: dealerId, dealer_name, dealer_address, visit_id: visitId.value })
    openPage('/sfa/pages/telephoneOrder/telephoneOrder', { dealerId, addVisitFlag: '1' })
  }

  const tickBrand = (value: string) => isSignedIn() && enter({ brand: toggleBrand(form.brand, value) })

  return {
    visit,
    dealerId,
    finished,
    form,
    running: action.running,
    isSignedIn,
    enter,
    save,
    figureLeft,
    tickBrand,
    inShop,
    outShop,
    addOrder,
  }
}
