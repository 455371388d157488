import { defineHandOver } from '@/common/navigation/handOver'

/** The company that was chosen for a registration: its name and its id. A later registration starts with it. */
export const chosenCompanyName = defineHandOver<string>('regpickgs', { kept: true })
export const chosenCompanyId = defineHandOver<string>('regpickgsid', { kept: true })
