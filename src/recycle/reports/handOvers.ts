import { defineHandOver } from '@/common/navigation/handOver'
import type { Id, ReportPlatform, ReportSupplierEntry, ReportWeight } from './records'

/** The platform on which the application files. */
export const platformToFileOn = defineHandOver<ReportPlatform>('reportPlatform', { taken: true })

/** The platform of the order that was just filed, for the list of orders below. */
export const platformFiledOn = defineHandOver<Id>('filedReport', { taken: true })

/** The factory's platforms as the hub has read them. Pages take them through `useFactoryPlatforms`. */
export const factoryPlatforms = defineHandOver<ReportPlatform[]>('applyList')

/** The day whose task detail opens. */
export const dayOfTask = defineHandOver<ReportWeight>('DetailList', { taken: true })

/** An entry of a "一单一议" order, on its way from the editor to the order's page. */
export const madeEntry = defineHandOver<{ orderId: Id; entry: ReportSupplierEntry }>('batteryInfo', {
  kept: true,
  taken: true,
})

/** The entry that the short supplier form has saved, for the page that opened it. */
export const savedSupplier = defineHandOver<ReportSupplierEntry>('handleAdd', { taken: true })
