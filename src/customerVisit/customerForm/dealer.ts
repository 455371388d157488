import { computed, watch, type ShallowRef } from 'vue'
import { showDialog } from '@/app/ui'
import { passes, problemOf } from '@/common/forms/checks'
import { fillIn } from '@/common/forms/draft'
import { useLookUp } from '@/common/records/lookUp'
import type { useMaster } from '../visits/master'
import { visitorOf, type VisitCustomer, type VisitRecord } from '../visits/records'
import { textOf } from '../visits/texts'
import type { Visit } from '../visits/visit'
import { readDealerName, type Background } from './calls'
import { isTyped, linkChecks, openingLink, withClass, type DealerLink } from './dealerLink'

interface Known {
  customer: VisitCustomer
  origin: unknown
  background: ShallowRef<Background>
  master: ReturnType<typeof useMaster>
}

/** The dealer's code on the customer's own master record. */
const ownCodeIn = ({ data }: Known['master']) => textOf(data.value?.userDealerNcNo)

/** The link with which a form begins, from what is known by then. */
export const firstLink = (
  { customer, origin, background, master }: Known,
  open?: VisitRecord,
  ownCode = ownCodeIn(master),
) => openingLink(customer, origin, { ownCode, related: background.value.related }, open)

/** The class of the visited customer, and the dealer who supplies it: a typed code is looked up. */
export function useDealerLink(
  known: Known,
  form: { link: DealerLink; goals: string },
  { openVisit, problem }: Pick<Visit, 'openVisit' | 'problem'>,
) {
  const { customer, origin, master } = known

  const dealer = useLookUp({
    input: () => form.link.code,
    load: code => readDealerName(customer.user_id, code, visitorOf(2).visitorId),
    then: (dealerName, code) => fillIn(form, () => Object.assign(form.link, { dealerName, confirmed: code })),
    refused({ message }) {
      // The customer's own dealer stays, only its name is not known.
      if (!isTyped(form.link) && form.link.confirmed) return
      Object.assign(form.link, { code: '', confirmed: '', dealerName: '' })
      void showDialog({ title: '提示', text: message, showCancel: false })
    },
  })
  const findDealer = () => void (form.link.code && dealer.ask())

  /** The master record can come after the form: it counts as long as nobody has changed the link. */
  function takeOwnCode() {
    const open = openVisit.data.value?.open
    const isUntouched = JSON.stringify(form.link) === JSON.stringify(firstLink(known, open, ''))
    if (isUntouched && master.data.value) fillIn(form, () => (form.link = firstLink(known, open)))
    return isUntouched
  }
  function findFirst() {
    const { asked, code, confirmed, dealerName } = form.link
    if (!dealerName && (asked || code !== confirmed)) findDealer()
  }
  watch(openVisit.data, () => {
    takeOwnCode()
    findFirst()
  })
  watch(master.data, () => openVisit.data.value && takeOwnCode() && findFirst())

  return {
    ownCode: computed(() => ownCodeIn(master)),
    /** Why the dealer can't be entered yet. */
    dealerProblem: computed(() => problem.value ?? problemOf(linkChecks(form.link).slice(0, 1))),
    /** Why nothing else can be touched yet. */
    restProblem: computed(() => problem.value ?? problemOf(linkChecks(form.link))),
    findDealer,
    chooseClass(userClass: string) {
      if (userClass === form.link.userClass) return
      form.link = withClass(form.link, userClass, customer, origin)
      form.goals = ''
      if (isTyped(form.link)) findDealer()
    },
    /** Before the record goes out. */
    async isSettled() {
      if (!master.isSettled()) return false
      if (isTyped(form.link)) {
        await dealer.ask()
        // Whoever asked has been told why not.
        if (!form.link.code || isTyped(form.link)) return false
      }
      return passes(linkChecks(form.link))
    },
  }
}
