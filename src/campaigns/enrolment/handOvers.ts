import { defineHandOver } from '@/common/handOver'

/** Why the former enrolment was refused, for the form of the next one. */
export const AGMremark = defineHandOver<string>('AGMremark', { kept: true })
