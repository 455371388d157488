import { problemOf, type Check } from '@/common/forms/checks'
import { defineHandOver } from '@/common/navigation/handOver'
import { exact } from '@/common/values/numbers'
import { isDecimal } from '../amounts'
import type { StorageFigures } from './calls'
import type { Figure } from '../orders/records'
import type { TransferOrderRecord } from './records'

/** The order that was stored last, for the receipt page. */
export const confirmStorageList = defineHandOver<TransferOrderRecord>('confirmStorageList')

export const storageFields: { field: keyof StorageFigures; name: string; unit: string }[] = [
  { field: 'toTotalCarWeight', name: '毛重', unit: '吨' },
  { field: 'toTotalActualWeight', name: '净重', unit: '吨' },
  { field: 'toTotalActualPrice', name: '结算金额', unit: '元' },
]

export const figuresProblem = (figures: StorageFigures) =>
  problemOf(
    storageFields.flatMap(({ field, name }): Check[] => [
      [figures[field] === '', `请输入${name}`],
      [!isDecimal(figures[field]), `${name}需为数字`],
    ]),
  )

/**
 * The figures of the receipt page, as typed. An order that was found settled after a lost answer may have been settled
 * by an earlier try or by a colleague: where it holds other figures, those are shown.
 */
export function receiptQuery(typed: StorageFigures, found?: TransferOrderRecord) {
  const shown = (text: string, stored?: Figure) =>
    isDecimal(stored) && !exact(stored).eq(text) ? String(stored) : text
  return {
    ActualWeight: shown(typed.toTotalActualWeight, found?.toTotalActualWeight),
    Price: shown(typed.toTotalActualPrice, found?.toTotalActualPrice),
  }
}
