import { kindOf, usualKind, visitRole, type VisitCustomer } from '../visits/records'

/** Which of the two kinds that share these pages was asked for, else the one that the role makes. */
export const customerKind = (visitType: unknown, customer?: VisitCustomer) =>
  [visitType, customer?.visitType].map(kindOf).find(kind => kind === 1 || kind === 2) ?? usualKind(visitRole())
