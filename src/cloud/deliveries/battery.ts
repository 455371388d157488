import { exact } from '@/common/values/numbers'
import type { FullJob } from '@/cloud/jobs/records'
import { piecesOf } from './orderText'

/** A battery as its code tells it. */
export interface ScannedBattery {
  QrCode: string
  /** The product's code. */
  NcfProCode?: string
  /** The battery's name. */
  InvType?: string
  BzDate?: string
}

/** How many batteries a job leaves with its customer. */
export const batteryCount = ({ orderGoodsList = [] }: FullJob) =>
  orderGoodsList.reduce((count, goods) => count + (exact(goods.sdSkuCount).toNumber() || piecesOf(goods)), 0)
