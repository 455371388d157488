import { ref } from 'vue'
import { usePage } from '@/app/page'
import { isOilRole, kindFor, visitKinds, type VisitCustomer, type VisitKind } from './records'

/** Opens the visit form for a tapped customer. Reps of oil products choose the kind first, in a `ChoiceSheet`. */
export function useVisitStart(role: string | undefined, back: 1 | 2) {
  const { openPage } = usePage()
  const choosing = ref(false)
  let asked: { customer: VisitCustomer; origin: unknown } | undefined

  function open(visitType: VisitKind, customer: VisitCustomer, origin: unknown) {
    const info = JSON.stringify(customer)
    const { form, oil } = visitKinds[visitType]
    openPage(form, { back, info, label: origin, visitType, ...(oil && { type: role, userType: visitType }) })
  }

  return {
    toVisit(customer: VisitCustomer, origin: unknown) {
      const kind = kindFor(role, customer)
      if (kind) return open(kind, customer, origin)
      asked = { customer, origin }
      choosing.value = isOilRole(role)
    },
    choosing,
    options: ([3, 4] as const).map(value => ({ text: visitKinds[value].name, value })),
    choose: (kind: VisitKind) => void (asked && open(kind, asked.customer, asked.origin)),
  }
}
