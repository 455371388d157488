import { defineHandOver } from '@/common/navigation/handOver'

/**
 * The tab on which the rescue list shows itself when the user is back, as the pages of a rescue leave it word. It is for
 * a list that lies open below them: one that opens anew drops it.
 */
export const nextTab = defineHandOver<string>('picktab', { taken: true })
