import { defineHandOver } from '@/common/navigation/handOver'
import type { VisitCustomer } from '../visits/records'

/** The customer that held the meeting, from the picker to the form. */
export const meetingHost = defineHandOver<VisitCustomer>('customerInfo', { kept: true })
