import { recyclingPlatform } from '@/common/session/recyclingAccount'
import { readNearbyCollectors } from '../units/calls'
import type { RecyclerChoice } from '../units/units'
import { readChannels, readSuppliers } from './calls'
import { entriesOf, type ChannelEntries, type RecyclingChannelKind } from './channels'

/** What differs between the channel form of the intake and those of the two order forms. */
export interface ChannelFormRules {
  /** The entries of a channel that is to be corrected. */
  entriesOf(channel: RecyclerChoice): ChannelEntries
  /** The kind that the query's `supplierType` asks for. */
  kind(): RecyclingChannelKind
  /** How units of the typed name are found, and what is asked when there are any. */
  namesakes(): { read(name: string): Promise<RecyclerChoice[]>; question: string }
}

const isOutlet = () => recyclingPlatform() === 'HSWD'
const nameExists = '此单位名称已存在是否前往选择？'

export const forIntake: ChannelFormRules = {
  entriesOf,
  kind: () => (isOutlet() ? '1' : '2'),
  namesakes: () => ({ read: readChannels, question: nameExists }),
}

export const forOrders: ChannelFormRules = {
  entriesOf: unit => entriesOf({ ...unit, dgId: unit.record_id, areaAddress: unit.dgAddress, dgAreaId: unit.twonId }),
  kind: () => '1',
  namesakes: () =>
    isOutlet()
      ? { read: name => readSuppliers(name, 'HSWD,SCZX,JZZYD'), question: nameExists }
      : { read: readNearbyCollectors, question: '已存在类似的单位名称是否前往选择？' },
}
