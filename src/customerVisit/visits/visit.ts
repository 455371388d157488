import { computed, shallowRef } from 'vue'
import { usePage } from '@/app/page'
import { showDialog, showToast } from '@/app/ui'
import { useAction } from '@/common/records/action'
import { Changed } from '@/common/records/recordChange'
import { timeNow } from '@/common/values/clock'
import { storedPosition } from '@/common/values/positions'
import type { Fields } from '@/common/requests/backend'
import { passes, type Check } from '@/common/forms/checks'
import { dateText } from '@/common/values/dates'
import { fillIn, markSaved, useDraft, useKept } from '@/common/forms/draft'
import type { CurrentPlace } from '@/common/forms/place'
import { quietly } from '@/common/requests/quietly'
import { useRecord } from '@/common/records/record'
import { point } from '@/platform/location'
import { reverseGeocode } from '@/platform/places'
import { findOpenVisit, moveStore, saveVisit, signIn, signOut, type Departure, type StorePlace } from './calls'
import { hasPosition, locateAt } from './range'
import { visitKinds, type VisitCustomer, type VisitKind, type VisitRecord } from './records'

const notSignedIn = '请先进行签到！'

const now = () => timeNow()
const today = () => dateText(Date.now())

/** How long the last message stays before the page goes back. */
const farewell = 300

interface VisitOptions<Entries extends object> {
  kind: VisitKind
  customer: VisitCustomer
  /** The form before anything is entered. Its names are those of the draft, so it must be plain JSON. */
  empty: Entries
  /** What a stored record says of the form. */
  restore(record: VisitRecord): Partial<Entries>
  /** The form in the names of the record, without the parties and the key. */
  fields(entries: Entries, leaving: boolean): Fields
  /** What must be filled in before the sign-out. */
  checks(): Check[]
  /** What else the form needs before it can stand; it comes before `restore`. */
  load?(): Promise<unknown>
  /** What must hold before the record goes out, also to be saved. The next three tell the user themselves. */
  mayStore?(): Promise<boolean>
  /** What else must hold before the sign-out. */
  mayLeave?(place: CurrentPlace): boolean
  /** Comes before the sign-in of somebody who stands at the store, and only once. */
  mayEnter?(place: CurrentPlace): Promise<boolean>
}

/**
 * A visit from the sign-in to the sign-out. The open one is looked up first: until it is known nobody can sign in, so
 * the form stands inside a `RecordView` of `openVisit`. What is entered survives a reload; once the page is left, what was
 * saved comes back with the open visit.
 */
export function useVisit<Entries extends object>(options: VisitOptions<Entries>) {
  const { kind, empty, restore, fields, checks, load, mayStore, mayLeave, mayEnter } = options
  const { leaveTo } = usePage()

  const customerId = options.customer.user_id
  const kept = useKept('visit', {
    /** Whose entries the form holds. */
    visitNo: '',
    /** Where the store was moved to. */
    moved: {} as Partial<VisitCustomer>,
    /** Province, city and district of that place: oil visits sign in with them. */
    district: '',
    /** The day on which what comes before the sign-in was done. */
    entered: '',
  })
  const untouched = JSON.stringify(empty)
  const form = useDraft('form', empty)
  const customer = computed<VisitCustomer>(() => ({ ...options.customer, ...kept.moved }))

  /** What a sign-in or sign-out on this page has answered. */
  const answered = shallowRef<VisitRecord>({})
  const openVisit = useRecord(async () => {
    const visitNo = kept.visitNo || options.customer.visitNo
    const [open] = await Promise.all([findOpenVisit(kind, customerId, visitNo), load?.()])
    if (open && kept.visitNo !== String(open.visitNo)) {
      answered.value = {}
      kept.visitNo = String(open.visitNo)
      fillIn(form, () => Object.assign(form, restore(open)))
    }
    // The visit of these entries has ended, elsewhere or with a lost answer: the next one begins without them.
    if (!open && kept.visitNo) {
      void showDialog({ title: '提示', text: '上次拜访已签退', showCancel: false })
      answered.value = {}
      Object.assign(kept, { visitNo: '', moved: {}, district: '', entered: '' })
      Object.assign(form, JSON.parse(untouched))
      markSaved(form)
      await load?.()
    }
    return { open }
  })

  const record = computed<VisitRecord>(() => ({ ...openVisit.data.value?.open, ...answered.value }))
  const signedIn = computed(() => Boolean(record.value.visitSignInTime))
  const signedOut = computed(() => Boolean(record.value.visitSignOutTime))
  const current = () => ({ kind, customer: customer.value, record: record.value })

  // One action for all: a save and a sign-out carry the same record and must not overtake each other.
  const action = useAction(openVisit.reload)

  /** For taps on what only the signed-in visitor may touch. */
  function isSignedIn(text = notSignedIn) {
    if (!signedIn.value) showToast(text)
    return signedIn.value
  }

  // The sign-in

  const outOfRange = shallowRef<{ here: string; store: string }>()

  async function tellOutOfRange({ address }: CurrentPlace) {
    const isPlaced = hasPosition(customer.value)
    const notice = { here: address, store: isPlaced ? '' : '该门店还没有位置' }
    outOfRange.value = notice
    kept.district = ''
    if (!isPlaced) return
    const { user_lat, user_lng } = customer.value
    const found = await quietly(reverseGeocode({ ...point(Number(user_lat), Number(user_lng)), system: 'bd09' }))
    if (outOfRange.value === notice) outOfRange.value = { ...notice, store: found?.address ?? '' }
  }

  /** Finds the visitor, who has to stand at the store unless the kind says otherwise. */
  async function findAtStore() {
    const found = await locateAt(customer.value)
    if (!found || found.near || !visitKinds[kind].near) return found?.place
    void tellOutOfRange(found.place)
  }

  /** One refused sign-in is enough for a stay: a further tap shows why again. */
  let refusal = ''

  async function enter() {
    if (refusal) {
      showToast(refusal)
      // It may have been refused because an earlier one had arrived without an answer.
      void openVisit.reload()
      return
    }
    if (mayEnter && kept.entered !== today()) {
      let place: CurrentPlace | undefined
      await action.read({ overlay: '签到中', load: findAtStore, then: found => (place = found) })
      if (!place || !(await mayEnter(place))) return
      kept.entered = today()
    }
    const { change, found } = signIn(kind, customer.value, findAtStore, visitKinds[kind].oil && kept.district)
    await action.run({
      ...change,
      overlay: '签到中',
      refused(reason) {
        if (!(reason instanceof Changed)) refusal = reason.message
        showToast(reason.message)
      },
      then(answer) {
        const opened = answer ?? found()
        kept.visitNo = String(opened?.visitNo ?? '')
        answered.value = { ...opened, visitSignInTime: opened?.visitSignInTime || now() }
      },
    })
  }

  // The record

  function save() {
    if (!isSignedIn(visitKinds[kind].oil ? notSignedIn : '请先进行签到!')) return
    return action.run({
      ...saveVisit(current(), fields(form, false)),
      before: mayStore,
      overlay: '提交中',
      done: '保存成功',
      // What is stored is not lost with the page.
      then: () => markSaved(form),
    })
  }

  // The sign-out

  const lastStored: { text?: string } = {}

  async function prepareExit(): Promise<Departure | undefined> {
    if ((mayStore && !(await mayStore())) || !passes(checks())) return
    const found = await locateAt(customer.value)
    return found && (mayLeave?.(found.place) ?? true) ? { ...found, fields: fields(form, true) } : undefined
  }

  async function exit() {
    if (!isSignedIn()) return
    let departure: Departure | undefined
    await action.read({ load: prepareExit, overlay: '签退中', then: ready => (departure = ready) })
    if (!departure) return
    const { change, refused } = signOut(current(), departure, lastStored)
    await action.run({
      ...change,
      overlay: '签退中',
      done: '签退成功',
      leaves: true,
      refused: error => showToast(refused(error)),
      then(answer) {
        answered.value = { ...record.value, visitSignOutTime: answer?.visitSignOutTime || now() }
        leaveTo('/customerVisit/pages/list', farewell)
      },
    })
  }

  // The store's position

  /** @param district province, city and district in one */
  const move = (place: StorePlace, district: string) =>
    action.run({
      ...moveStore(kind, customer.value, place),
      overlay: '提交中',
      then() {
        const { longitude, latitude } = storedPosition({ longitude: place.userLng, latitude: place.userLat })
        kept.moved = { user_address: place.userAddress, user_lat: latitude, user_lng: longitude }
        kept.district = district
      },
    })

  return {
    kind,
    openVisit,
    customer,
    form,
    record,
    signedIn,
    signedOut,
    isSignedIn,
    /** Why the form can't be touched yet. */
    problem: computed(() => (signedIn.value ? undefined : notSignedIn)),
    running: action.running,
    outOfRange,
    dismiss: () => void (outOfRange.value = undefined),
    enter,
    save,
    exit,
    move,
  }
}

export type Visit = ReturnType<typeof useVisit>
