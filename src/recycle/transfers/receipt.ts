/*
 * Hands the stored order to the receipt page and checks the figures typed for storing one. The
 * check runs over `storageFields`, so a field added there is checked too.
 */
import { problemOf, type Check } from '@/common/forms/checks'
import { defineHandOver } from '@/common/navigation/handOver'
import { isDecimal } from '../amounts'
import type { StorageFigures } from './calls'
import type { TransferOrderRecord } from './records'

/** The order that was stored last, for the receipt page. */
export const orderLastStored = defineHandOver<TransferOrderRecord>('confirmStorageList')

export const storageFields: { field: keyof StorageFigures; name: string; unit: '吨' | '元' }[] = [
  { field: 'toTotalCarWeight', name: '毛重', unit: '吨' },
  { field: 'toTotalActualWeight', name: '净重', unit: '吨' },
  { field: 'toTotalActualPrice', name: '结算金额', unit: '元' },
]

/**
 * For each field the empty check stands before the number check: 请输入毛重 comes ahead of 毛重需为数字.
 */
export const figuresProblem = (figures: StorageFigures) =>
  problemOf(
    storageFields.flatMap(({ field, name }): Check[] => [
      [figures[field] === '', `请输入${name}`],
      [!isDecimal(figures[field]), `${name}需为数字`],
    ]),
  )
