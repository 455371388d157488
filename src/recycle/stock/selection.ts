import { defineHandOver } from '@/common/navigation/handOver'
import { sum, type Amount } from '@/common/values/numbers'
import { listIn } from '@/common/requests/reply'
import type { Figure } from '../orders/records'
import type { StockBattery } from './calls'

// The batteries that a unit has picked from its stock, for a sale, a pallet or a transfer.

/** How the stock is grouped: by type, ampere-hours, plates or tray code. */
export type StockDisplayType = '1' | '2' | '3' | '4'

export interface SelectedBattery extends Pick<StockBattery, 'goodsId' | 'goodsHsNo' | 'goodsModel'> {
  brandImgId?: StockBattery['goodsBrandImgId']
  brand?: string
  /** When it came into stock. */
  time?: string
  /** This battery's own kilograms, ampere-hours and plates; empty on one that was gathered by scanning. */
  selWeight?: Figure
  selAH?: Figure
  selJB?: Figure
  /** Gathered for a pallet but not in the picker's record, as a scanned one: a new pick does not replace it. */
  besidePick?: boolean
}

export interface Measures {
  count: number
  /** Kilograms. */
  weight: Amount
  AH: Amount
  JB: Amount
}

/** One group of a finished selection. A group that was gathered by scanning has no measures. */
export interface OldBatteryGroup extends Partial<Measures> {
  typeName: string
  info: SelectedBattery[]
  count: number
}

/** The key of the group without a tray code. Requests and queries name it by the empty text. */
export const noTray = 'wtp'
export const groupKey = (value: unknown) => String(value ?? '') || noTray
export const groupValue = (key: string) => (key === noTray ? '' : key)
/** A pallet as titles name it; without a code, the batteries on none. */
export const palletTitle = (code?: string | null) => (code ? `托盘码${code}` : '无托盘码')
/** A group as users read it. Under the other groupings a battery may lack its value too. */
export const groupName = (key: string) => (key !== noTray ? key : displayType() === '4' ? palletTitle() : '未分类')

/** What is picked so far, by group key under `chosenDisplay`. No group in it is empty. */
export const picksByGroup = defineHandOver<Record<string, SelectedBattery[]>>('hsSeledDcObj', { kept: true })
export const chosenDisplay = defineHandOver<StockDisplayType>('saleListType', { kept: true })
/** The order whose batteries the selection replaces. */
export const editedOrderId = defineHandOver<string>('editOrderId', { kept: true })
export const finishedSelection = defineHandOver<OldBatteryGroup[]>('addBatteryArr')
/** A copy of that while it is gathered for a new pallet: scans outlive a reload, a sale's selection does not. */
export const keptGathering = defineHandOver<OldBatteryGroup[]>('keptGathering', { kept: true })
/** The code of the existing pallet for which `picksByGroup` has just been completed. */
export const pickedForPallet = defineHandOver<string>('pickedForPallet', { taken: true })

/**
 * Drops the picks and what they were for: an order left in edit would be overwritten by the next sale. Batteries
 * gathered for a pallet stay.
 */
export function clearPicks() {
  for (const part of [picksByGroup, editedOrderId, pickedForPallet]) part.clear()
}

export function clearSelection() {
  clearPicks()
  chosenDisplay.clear()
  finishedSelection.clear()
  keptGathering.clear()
}

export const displayType = () => chosenDisplay.get() ?? '1'

export const selected = (battery: StockBattery): SelectedBattery => ({
  goodsId: battery.goodsId,
  goodsHsNo: battery.goodsHsNo,
  goodsModel: battery.goodsModel,
  brandImgId: battery.goodsBrandImgId,
  brand: battery.goodsBrandName,
  time: battery.goodsReceiverTime,
  selWeight: battery.goodsWeight,
  selAH: battery.goodsAh,
  selJB: battery.goodsJb,
})

export const pickedIn = (key: string) => listIn(picksByGroup.get()?.[key])
export const allPicked = () => Object.values(picksByGroup.get() ?? {}).flat()

/** Replaces the whole selection. */
export function setPicks(groups: [key: string, batteries: SelectedBattery[]][]) {
  picksByGroup.set(Object.fromEntries(groups.filter(([, batteries]) => batteries.length)))
}

/** Replaces what is picked in one group. */
export const pick = (key: string, batteries: SelectedBattery[]) =>
  setPicks(Object.entries({ ...picksByGroup.get(), [key]: batteries }))

export function measuresOf(batteries: SelectedBattery[]): Measures {
  const total = (name: 'selWeight' | 'selAH' | 'selJB') => sum(...batteries.map(battery => battery[name])).toNumber()
  return { count: batteries.length, weight: total('selWeight'), AH: total('selAH'), JB: total('selJB') }
}

export const groupOf = (typeName: string, info: SelectedBattery[]): OldBatteryGroup => ({
  typeName,
  info,
  ...measuresOf(info),
})

export const pickedGroups = () => Object.entries(picksByGroup.get() ?? {}).map(([key, info]) => groupOf(key, info))

const finishedGroups = () => finishedSelection.get() ?? keptGathering.get() ?? []

/** The batteries behind a row of a finished selection, which may hold scanned ones that were never picked. */
export const batteriesOf = (key: string) =>
  finishedGroups().find(group => group.typeName === key)?.info ?? pickedIn(key)
