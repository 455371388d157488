import { defineHandOver } from '@/common/navigation/handOver'

/** The company that was chosen for a registration: its name and its id. A later registration starts with it. */
export const regpickgs = defineHandOver<string>('regpickgs', { kept: true })
export const regpickgsid = defineHandOver<string>('regpickgsid', { kept: true })
