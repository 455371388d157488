import { defineHandOver } from '@/common/navigation/handOver'

/** Which photos the upload page asks for: 1 the licence, 2 both sides of the identity card, 3 all. */
export const askedPapers = defineHandOver<number | string>('upimg', { kept: true })
