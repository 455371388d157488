import { defineHandOver } from '@/common/navigation/handOver'
import type { RecyclerChoice } from './units'

/** The other party of a batch order, as a chooser left it; the next choice replaces it. */
export const chosenParty = defineHandOver<RecyclerChoice>('addOutOrderBatch', { kept: true })

/** A unit was chosen anew: an order form starts over, a batch intake keeps its lines. */
export const partyIsNew = defineHandOver<true>('picknew', { taken: true })

/** The name of a unit that exists already, for the chooser to search with. */
export const nameToFind = defineHandOver<string>('hassupplierInfo', { taken: true })

export const channelToCorrect = defineHandOver<RecyclerChoice>('chooseRecyclers', { taken: true })
