import type { Navigation } from '@/app/page'
import { defineHandOver } from '@/common/navigation/handOver'
import { isEmpty } from '../amounts'
import type { RecyclerChoice } from './units'

/** The unit that was chosen as a buyer, or opened to be looked at. */
export const viewedUnit = defineHandOver<RecyclerChoice>('unitViewInfo', { kept: true })

export function openUnit({ openPage }: Navigation, unit: RecyclerChoice) {
  viewedUnit.set(unit)
  openPage('/recycle/pages/batterySale/unitDetail', { recordId: unit.record_id })
}

export const distanceText = ({ distance }: RecyclerChoice) => (isEmpty(distance) ? '' : `${distance}KM`)
