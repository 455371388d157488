import { defineHandOver } from '@/common/navigation/handOver'
import type { VisitCustomer } from './records'

/** The superior dealer that was picked for the customer of an oil visit. */
export const pickedDealer = defineHandOver<VisitCustomer>('jxsInfo', { kept: true, taken: true })

/** The outside customer that was just entered: the picker searches for it. */
export const addedOutsider = defineHandOver<{ title: string }>('visitObj', { taken: true })
