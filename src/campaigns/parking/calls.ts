/*
 * Reads the parking campaign's reward summary and a shop's batteries, both for the user's own id
 * and with the `patient` request option.
 */
import { patient, requests } from '@/common/requests/backend'
import { dataOf, rowsOf } from '@/common/requests/reply'
import { ownUserId } from '@/sfa/cart/buyer'
import type { ParkingBatteryRow } from './batteries'
import type { ParkingRewardSummary, ParkingCampaign } from './campaign'

/**
 * The campaign picks the key: shops send their id as `zdsId`, providers as `fwsId`.
 */
export const readSummary = async ({ idField }: ParkingCampaign) =>
  dataOf(
    await requests.recycling<ParkingRewardSummary>(
      'userService/queryZcktFFHJ',
      {
        [idField]: ownUserId(),
      },
      patient,
    ),
  )

/**
 * `type` is a place in `batteryTabs` counted from 1, so 2 asks for '奖励异常'.
 */
export const readBatteries = async (barcode: string, type: number) =>
  rowsOf(
    await requests.recycling<ParkingBatteryRow[]>(
      'userService/queryZDSkjlBarcode',
      {
        zdsId: ownUserId(),
        barcode,
        type,
      },
      patient,
    ),
  )
