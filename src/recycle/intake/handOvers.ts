import { defineHandOver } from '@/common/navigation/handOver'
import type { IntakeChoice, ScannedBatteryRecord } from './records'

/** The battery type that the picker hands back for a new line. */
export const typeToAdd = defineHandOver<string>('addType', { taken: true })

/** Set by "继续入库": the collector's tab goes on to the batch chooser. */
export const intakeGoesOn = defineHandOver<'continue'>('inStore', { taken: true })

/** The record of the code that was scanned for an intake form. */
export const scannedBattery = defineHandOver<ScannedBatteryRecord>('netxfzScanInfo', { kept: true })

/** What is chosen on the intake form, for as long as that is open. */
export const formChoice = defineHandOver<IntakeChoice>('xfsdseled', { kept: true })

/** What is chosen on the short form for a scanned battery. It stays for the next one. */
export const scanFormChoice = defineHandOver<IntakeChoice>('xfsmseled', { kept: true })
