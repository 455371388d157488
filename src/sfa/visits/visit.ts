import { usePage } from '@/app/page'
import { showDialog, showToast } from '@/app/ui'
import { useAction } from '@/common/records/action'
import { passes } from '@/common/forms/checks'
import { locate } from '@/common/forms/place'
import { unlessRefused } from '@/common/requests/quietly'
import type { LoadedRecord } from '@/common/records/record'
import { toggleBrand, type BrandEntry } from '../customerForm/brands'
import { salesText } from '../customers/texts'
import { orderingVisit } from '../telephone/handOvers'
import { useAutoSave } from './autoSave'
import { isInDistance, noShopPosition, readOutcome, signIn, signOut } from './calls'
import { fieldsOfVisit, signOutChecks, type VisitEntries } from './entries'
import type { LoadedVisit } from './loadedVisit'
import { inTurn } from './saveQueue'

export const notSignedIn = '还未进店签到，请先进店签到'
const farAway = { title: '提示', text: '当前不在签退范围(1km内)，是否确定签退', confirmText: '离店签退' }

/** What a rep does on a visit whose record has come. */
export function useVisit(loaded: LoadedVisit, { data: dictionary }: LoadedRecord<BrandEntry[]>) {
  const { record, visit, visitId } = loaded
  const { openPage } = usePage()
  const action = useAction(record.reload)
  const { dealerId, form, values, save, holdSaves, markSaved, figureLeft } = useAutoSave(loaded, dictionary)

  /** Tells the rep when it has not signed in. */
  function isSignedIn() {
    if (!visitId.value) showToast(notSignedIn)
    return Boolean(visitId.value)
  }

  /** For the controls that save at once. */
  function enter(change: Partial<VisitEntries>) {
    Object.assign(form, change)
    save()
  }

  function enterShop() {
    if (visitId.value) return showToast('已签到')
    const { change, found } = signIn(dealerId, fieldsOfVisit(values.value, dictionary.value), locate())
    return action.run({
      ...change,
      overlay: '签到中',
      done: '签到成功',
      then(stored) {
        loaded.signedIn(salesText(stored?.visitId) || found())
        void record.reload()
      },
      async refused({ message }) {
        if (message !== noShopPosition) showToast(message)
        else if (await showDialog({ title: '提示', text: message, confirmText: '去维护' }))
          openPage('/sfa/pages/customerList/customerAdd', { dealerId })
      },
    })
  }

  async function findPlace() {
    const place = await locate()
    if (!place) return
    const [isNear, outcome] = await Promise.all([
      unlessRefused(isInDistance(dealerId, place)),
      unlessRefused(readOutcome(visitId.value)),
    ])
    return { place, isNear, outcome }
  }

  async function sendSignOut() {
    const sent = { ...values.value }
    let found: Awaited<ReturnType<typeof findPlace>>
    await action.read({ load: findPlace, overlay: '定位中', then: place => (found = place) })
    if (!found) return
    const ids = { dealerId, visitId: visitId.value }
    const change = signOut(ids, fieldsOfVisit(sent, dictionary.value), found.place, found.outcome)
    await action.run({
      ...change,
      send: () => inTurn(change.send),
      ask: found.isNear ? undefined : farAway,
      overlay: '签退中',
      done: '离店签退成功',
      then() {
        markSaved(sent)
        loaded.signedOut()
        void record.reload()
      },
    })
  }

  function leaveShop() {
    const mayLeave = passes([[!visitId.value, '还未进店签到'], ...signOutChecks(values.value, dictionary.value)])
    return mayLeave && holdSaves(sendSignOut)
  }

  function addOrder() {
    if (!isSignedIn()) return
    const { dealer_name, dealer_address } = visit.value
    orderingVisit.set({ dealer_id: dealerId, dealer_name, dealer_address, visit_id: visitId.value })
    openPage('/sfa/pages/telephoneOrder/telephoneOrder', { dealerId, addVisitFlag: '1' })
  }

  const tickBrand = (value: string) => isSignedIn() && enter({ brand: toggleBrand(form.brand, value) })

  return {
    dealerId,
    form,
    running: action.running,
    isSignedIn,
    enter,
    save,
    figureLeft,
    tickBrand,
    enterShop,
    leaveShop,
    addOrder,
  }
}
