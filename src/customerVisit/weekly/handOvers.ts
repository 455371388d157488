import { defineHandOver } from '@/common/navigation/handOver'
import type { City } from './cities'

/** The cities of a trip, as they were chosen for the report form. */
export const chosenCities = defineHandOver<City[]>('selectdAreaList', { kept: true, taken: true })
