import { defineHandOver } from '@/common/navigation/handOver'
import type { RecyclerChoice } from '../units/units'

/** The receiver chosen for a new transfer order. */
export const chosenReceiver = defineHandOver<RecyclerChoice>('newTaHSGClist')

/** The `record_enterprise_properties` of the maker's own factories. */
export const selfOperated = '自营单位'
