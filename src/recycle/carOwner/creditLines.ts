import { defineHandOver } from '@/common/navigation/handOver'

/** The credit line from which a car owner is paid. */
export interface CreditLineChoice {
  /** The factory whose credit it is, and the transfer point. */
  gcId?: string
  gcName?: string
  jzzydId?: string
  jzzydName?: string
  fwsId?: string
  ed1?: number | string
  ed2?: number | string
  ed3?: number | string
  /** The most that one order may cost. */
  dbxe?: number | string
}

/** The purchase from a car owner reads it at every show. */
export const chosenCreditLine = defineHandOver<CreditLineChoice>('recycleCZInfo', { kept: true })
