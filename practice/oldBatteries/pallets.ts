/*
 * Keeps a pallet as nothing more than a code shared by batteries, so its content is found by
 * filtering the stock by `goodsTpNo`. A code is issued first and filled later, and filling makes
 * its checks before it writes. `world.palletCodes` lets a pallet be filled while no battery
 * carries its code yet.
 */
import { daysAgo, type World } from '../practice'
import { brandRows, modelOf, type Model } from './catalogue'
import { addBattery, batteriesOf, batteryCode, batteryStatus, isInStock } from './stock'
import { companies } from './units'

// A pallet is nothing but the code that its batteries carry.

declare module '../practice' {
  interface World {
    /** Every code that was issued, also where no battery ever got it. */
    palletCodes: string[]
  }
}

export const samplePallets = { inStock: 'T2600000001', partlyDispatched: 'T2600000002' }

/**
 * Batteries without a pallet carry an empty code, so an empty `code` has to match none of them.
 */
export const batteriesOnPallet = ({ stockBatteries }: World, code: string) =>
  stockBatteries.filter(battery => code && battery.goodsTpNo === code)

export function issuePalletCode({ palletCodes }: World) {
  // The number comes from the length of the list, so codes must stay in it once issued: after the
  // two samples the next is T2600000003.
  const code = `T${2600000001 + palletCodes.length}`
  palletCodes.push(code)
  return code
}

/** Sets the whole content of a unit's pallet; or says why not, and changes nothing. */
export function fillPallet(world: World, unitId: string | undefined, code: string, ids: string[]) {
  const before = batteriesOnPallet(world, code)
  if (!before.length && !world.palletCodes.includes(code)) return '托盘码不存在'
  if (before.some(battery => battery.goodsRecordId !== unitId)) return '无权操作该托盘'
  const listed = batteriesOf(world, unitId).filter(battery => ids.includes(battery.goodsId))
  // A doubled id counts once. An unknown id, or one of another unit's battery, leaves `listed`
  // short.
  if (listed.length !== new Set(ids).size) return '电池不存在'
  // A battery that has left the stock may stay on its pallet, but it can't join one.
  const away = listed.find(battery => !isInStock(battery) && !before.includes(battery))
  if (away) return `电池${away.goodsHsNo}不在库中`
  // Clearing first drops the batteries that are no longer listed, so an empty `ids` empties the
  // pallet.
  for (const battery of before) battery.goodsTpNo = ''
  for (const battery of listed) battery.goodsTpNo = code
}

/** Their ids lie below those that intakes count on from. */
const partlyDispatched: [goodsId: string, Model, goodsStatus: number][] = [
  ['945001', '6-DZF-20', batteryStatus.inStock],
  ['945002', '6-DZF-20', batteryStatus.gone],
  ['945003', 'YTX7A-BS', batteryStatus.gone],
]

export function addSamplePallets(world: World) {
  world.palletCodes = Object.values(samplePallets)
  const { brandId, brandName, brandImgId } = brandRows[1]
  for (const [goodsId, goodsModel, goodsStatus] of partlyDispatched) {
    const { type, ah, plates, weight } = modelOf(goodsModel)
    addBattery(world, {
      goodsId,
      goodsHsNo: batteryCode(goodsId),
      goodsRecordId: companies.provider,
      goodsXsNo: '',
      goodsType: type,
      goodsBrandName: brandName,
      goodsBrandId: brandId,
      goodsBrandImgId: brandImgId,
      goodsModel,
      goodsWeight: weight,
      goodsAh: ah,
      goodsJb: plates,
      goodsIsDamage: '-1',
      goodsStatus,
      goodsTpNo: samplePallets.partlyDispatched,
      goodsReceiverTime: daysAgo(20),
    })
  }
}
