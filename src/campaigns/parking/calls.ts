import { requests } from '@/common/requests/backend'
import { dataOf, rowsOf } from '@/common/requests/reply'
import { ownUserId } from '@/sfa/cart/buyer'
import type { ParkingAcBatteryRow } from './batteries'
import type { ParkingAcRewardSummary, ParkingCampaign } from './campaign'

export const readSummary = async ({ idField }: ParkingCampaign) =>
  dataOf(
    await requests.doPost3<ParkingAcRewardSummary>('userService/queryZcktFFHJ', {
      [idField]: ownUserId(),
    }),
  )

export const readBatteries = async (barcode: string, type: number) =>
  rowsOf(
    await requests.doPost3<ParkingAcBatteryRow[]>('userService/queryZDSkjlBarcode', {
      zdsId: ownUserId(),
      barcode,
      type,
    }),
  )
