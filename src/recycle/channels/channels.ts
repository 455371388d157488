import { defineHandOver } from '@/common/navigation/handOver'
import { sameCode } from '@/common/values/codes'
import { companyId } from '@/common/session/recyclingAccount'
import type { RecyclerChoice } from '../units/units'

export const channelKinds = { '1': '终端产废点', '2': '非渠道网点' }

/** `dgIsDept` */
export type RecyclingChannelKind = keyof typeof channelKinds

/** What the form asks about a channel. `dgId` is empty for a new one. */
export interface ChannelEntries {
  dgId: string
  dgIsDept: RecyclingChannelKind
  dgName: string
  dgAreaId: string
  dgContactName: string
  dgMobile: string
  dgAddress: string
  areaAddress: string
}

/** What the form held when it gave way to the list, for whoever finds that it is not filed yet. */
export const unfiledChannel = defineHandOver<ChannelEntries>('unfiledChannel', { taken: true })

/** The `dgType` of a channel that a unit has filed itself. */
export const selfFiled = '3'

export const canEdit = ({ dgType, dgDealerId }: RecyclerChoice) =>
  sameCode(dgType, selfFiled) && sameCode(dgDealerId, companyId())

/** Without a channel, the empty form. */
export const entriesOf = (channel: RecyclerChoice = {}): ChannelEntries => ({
  dgId: String(channel.dgId ?? ''),
  dgIsDept: sameCode(channel.dgIsDept, 1) ? '1' : '2',
  dgName: channel.dgName ?? '',
  dgAreaId: String(channel.dgAreaId ?? ''),
  dgContactName: channel.dgContactName ?? '',
  dgMobile: String(channel.dgMobile ?? ''),
  dgAddress: channel.dgAddress ?? '',
  areaAddress: channel.areaAddress ?? '',
})
