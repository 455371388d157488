import type { World } from '../practice'
import { areaFields } from '../samples'
import { companies } from './units'

/** A supplier without an account, filed by the company that takes its batteries in. */
export interface Channel {
  dgId: string
  dgIsDept: string
  dgName: string
  dgAreaId: string
  dgContactName: string
  dgMobile: string
  dgAddress: string
  /** The company that filed it. */
  dgDealerId: string
  dgBatteryUserId: string
}

declare module '../practice' {
  interface World {
    /** By `dgId`, the oldest first. */
    channels: Map<string, Channel>
  }
}

export const sampleChannel: Channel = {
  dgId: '980001',
  dgIsDept: '2',
  dgName: '汉阳区永丰电动车修理铺',
  dgAreaId: '420105',
  dgContactName: '周永丰',
  dgMobile: '13800000081',
  dgAddress: '龙阳大道 216 号',
  dgDealerId: companies.provider,
  dgBatteryUserId: '100801',
}

export const channelsOf = ({ channels }: World, companyId: string) =>
  [...channels.values()].filter(channel => channel.dgDealerId === companyId).reverse()

export function channelRow(channel: Channel) {
  const { provinceName, cityName, districtName } = areaFields(Number(channel.dgAreaId))
  return { ...channel, dgType: 3, areaAddress: provinceName + cityName + districtName }
}
