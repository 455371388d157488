import { defineHandOver } from '@/common/navigation/handOver'
import type { Id, ReportPlatform } from './records'

/** The platform on which the application files. */
export const reportPlatform = defineHandOver<ReportPlatform>('reportPlatform', { taken: true })

/** The factory's platforms as the hub has read them. Pages take them through `useFactoryPlatforms`. */
export const applyList = defineHandOver<ReportPlatform[]>('applyList')

/** The kind and the id of the order that is being looked at, for the editor of its entries. */
export const bbType = defineHandOver<Id>('bbType', { kept: true })
export const bbId = defineHandOver<Id>('bbId', { kept: true })
