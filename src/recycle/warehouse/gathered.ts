import { sameCode } from '@/common/values/codes'
import {
  allPicked,
  finishedSelection,
  keptGathering,
  pickedGroups,
  picksByGroup,
  setPicks,
  type OldBatteryGroup,
  type SelectedBattery,
} from '../stock/selection'
import type { GoodsRecord } from './goods'

// The batteries gathered for a new pallet, by picking and by scanning. No code stands twice.

/** Not `finishedSelection`, which may hold what was picked for a sale and then left. */
export const gatheredGroups = () => keptGathering.get() ?? []

function keep(groups: OldBatteryGroup[] | undefined) {
  finishedSelection.set(groups)
  keptGathering.set(groups)
}

export const batteriesIn = (groups: OldBatteryGroup[]) => groups.flatMap(group => group.info)
export const gatheredCount = () => batteriesIn(gatheredGroups()).length

const capitals = (code?: string) => String(code ?? '').toUpperCase()
const holds = (batteries: SelectedBattery[], code?: string) =>
  batteries.some(one => sameCode(capitals(one.goodsHsNo), capitals(code)))

export const isGathered = (goodsHsNo?: string) => holds(batteriesIn(gatheredGroups()), goodsHsNo)

const refilled = (group: OldBatteryGroup, info: SelectedBattery[]) => ({ ...group, info, count: info.length })

function joined(groups: OldBatteryGroup[], typeName: string, battery: SelectedBattery) {
  if (holds(batteriesIn(groups), battery.goodsHsNo)) return groups
  if (!groups.some(group => group.typeName === typeName)) return [...groups, { typeName, info: [battery], count: 1 }]
  return groups.map(group => (group.typeName === typeName ? refilled(group, [...group.info, battery]) : group))
}

/** Adds a scanned battery, unless it is there already. */
export function gather({ goodsId, goodsHsNo, goodsBrandImgId: brandImgId, goodsType }: GoodsRecord) {
  const unknown = { goodsModel: '', selWeight: '', selAH: '', selJB: '' }
  const battery = { goodsId, goodsHsNo, brandImgId, ...unknown, besidePick: true }
  keep(joined(gatheredGroups(), goodsType ?? '', battery))
}

/** Also out of the picker's record, which would bring them back. */
export function removeGathered(removed: SelectedBattery[]) {
  const without = (batteries: SelectedBattery[]) =>
    batteries.filter(battery => !removed.includes(battery) && !holds(removed, battery.goodsHsNo))
  const groups = gatheredGroups().map(group => refilled(group, without(group.info)))
  keep(groups.filter(group => group.count))
  setPicks(Object.entries(picksByGroup.get() ?? {}).map(([key, batteries]) => [key, without(batteries)]))
}

/** Before the picker opens to add to the list: it may have forgotten an earlier pick, which must not vanish. */
export function keepBesidePick() {
  const picked = allPicked()
  const kept = (battery: SelectedBattery) =>
    holds(picked, battery.goodsHsNo) ? battery : { ...battery, besidePick: true }
  keep(gatheredGroups().map(group => refilled(group, group.info.map(kept))))
}

/** The new pick takes the place of the former one; what was gathered beside that stays. */
export function gatherPick() {
  let groups = pickedGroups()
  for (const { typeName, info } of gatheredGroups())
    for (const battery of info) if (battery.besidePick) groups = joined(groups, typeName, battery)
  keep(groups)
}

export function endGathering() {
  keep(undefined)
  picksByGroup.clear()
}
