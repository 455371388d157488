import { defineHandOver } from '@/common/navigation/handOver'

/** Why the former enrolment was refused, for the form of the next one. */
export const refusalReason = defineHandOver<string>('AGMremark', { kept: true })
