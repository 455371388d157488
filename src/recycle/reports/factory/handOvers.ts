import { defineHandOver } from '@/common/navigation/handOver'
import type { ReportWeight } from '../records'

/** Today's row, for the release form that changes it. */
export const HXlist = defineHandOver<ReportWeight>('HXlist', { taken: true })

/** The row whose task detail opens. */
export const DetailList = defineHandOver<ReportWeight>('DetailList', { taken: true })
