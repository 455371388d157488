import { defineHandOver } from '@/common/navigation/handOver'

/** The tab on which the rescue list shows itself the next time; "9" stands for the one that it shows now. */
export const nextTab = defineHandOver<string>('picktab', { taken: true })
