import { timeText, type World } from '../practice'
import { recordEvent, stockStates, type NewBattery } from './batteries'
import { dealerOf, type Dealer } from './dealers'
import { addDeliveredOrder, codesProblem } from './delivery'
import { codeOf, goodsFields, goodsOf, goodsOfCode, skus, specOf } from './goods'

/** The batteries in a carton, by the code on it. */
export const cartons = new Map([['CTN26110001', [4001, 4002, 4003].map(number => codeOf(skus.agm60, number))]])

/** For a code that names a goods. `type` 1 is a battery that comes back from an after-sales case. */
export const scanRow = ({ newBatteries }: World, barCode: string) => ({
  barCode,
  ...goodsFields(goodsOfCode(barCode)!),
  type: newBatteries.get(barCode)?.returnedBy ? 1 : 0,
})

const isShop = ({ user }: Dealer) => user?.record.userType === 'ZDS'

export function storeBattery(world: World, dealer: Dealer, code: string, time = timeText()) {
  const battery = recordEvent(world, code, isShop(dealer) ? '终端商已入库' : '服务商已入库', time)
  battery[isShop(dealer) ? 'shopId' : 'providerId'] = dealer.id
  return Object.assign(battery, {
    status:
      battery.status === stockStates.withCard ? battery.status : stockStates[isShop(dealer) ? 'inShop' : 'atProvider'],
    storageTime: time,
    holderId: dealer.id,
    holderIds: [...new Set([...battery.holderIds, dealer.id])],
    returnedBy: undefined,
  })
}

/** What a shop takes in from a provider's stock without an order gets one, for each provider. */
function orderTakenOver(world: World, shop: Dealer, batteries: NewBattery[]) {
  const taken = batteries.filter(
    ({ code, holderId, providerId }) => holderId && holderId === providerId && !codesProblem(world, [code]),
  )
  return [...new Set(taken.map(battery => battery.providerId))].flatMap(supplierId => {
    const codes = taken.flatMap(battery => (battery.providerId === supplierId ? battery.code : []))
    const order = addDeliveredOrder(world, shop, codes, { supplierId })
    return typeof order === 'string' ? [] : order.orderNo
  })
}

/** The number that stands for no document. */
const noDocument = '666'

/** Takes all of the batteries in, or none: then `code` is -1 and the reply names those in the way. */
export function stockIn(world: World, dealer: Dealer, codes: string[]) {
  const unknown = codes.filter(code => !goodsOfCode(code))
  if (unknown.length) return { code: -1, msg: '标红的条码不存在，请移除后再入库', barcodeList: unknown }
  const known = codes.flatMap(code => world.newBatteries.get(code) ?? [])
  const held = known.filter(battery => battery.holderId === dealer.id).map(battery => battery.code)
  if (held.length) return { code: -1, msg: '标红的条码已入库，请移除后再入库', barcodeList: held }

  const documents = isShop(dealer)
    ? orderTakenOver(world, dealer, known)
    : known.flatMap(battery => world.afterSales.get(battery.returnedBy ?? '')?.no ?? [])
  const inStorageTime = timeText()
  for (const code of codes) storeBattery(world, dealer, code, inStorageTime)
  return {
    code: 0,
    msg: '入库成功',
    barcodeList: [],
    inStorageCount: codes.length,
    inStorageTime,
    inStorageNo: [...new Set(documents)].join(',') || noDocument,
  }
}

export const stockRow = (world: World, battery: NewBattery) => ({
  goodsBarCode: battery.code,
  goodsSpec: specOf(goodsOf(battery.sku)),
  goodsStatus: battery.status,
  lastScanFWS: dealerOf(world, battery.providerId)?.name ?? '',
  lastScanZDS: dealerOf(world, battery.shopId)?.name ?? '',
  lastStorageTime: battery.storageTime ?? '',
})

export const trailOf = ({ code, sku, status, orderId, trail }: NewBattery) => ({
  goodsBarCode: code,
  goodsSpec: specOf(goodsOf(sku)),
  isGenerateZBK: status === stockStates.withCard ? 1 : 0,
  isGenerateOrder: orderId ? 1 : 0,
  storageScanLog: trail,
})
