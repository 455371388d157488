import { shallowReactive } from 'vue'

/**
 * Slots through which a page hands a record to the page it opens, or back to the one it returns to.
 * A slot holds the very record it was given; nothing empties it but the pages that use it.
 */
const recycleState = shallowReactive({ jzzydRecycleParam: {} as Record<string, any> })
const qualityState = shallowReactive({
  batteryEntryingObj: {} as Record<string, any>,
  orderGoodsJson: [] as Record<string, any>[],
  auditArr: [] as Record<string, any>[],
  zdsInfo: {} as Record<string, any>,
})
const battery = shallowReactive({ batteryInfo: {} as Record<string, any>, batteryIndex: -1 })

const top = shallowReactive({
  edMap: {} as Record<string, any>,
  jxsInfo: {} as Record<string, any>,
  inventoryId: {} as Record<string, any>,
  inventoryInfo: [] as Record<string, any>[],
  inventoryDataInfo: {} as Record<string, any>,
  selectdAreaList: [] as Record<string, any>[],
  customerInfo: {} as Record<string, any>,
  AGMremark: '',
  r318Info: {} as Record<string, any>,
  /** Written by the scanning pages directly. */
  barCodeInfo: {} as Record<string, any>,
})

function setter<State extends object, Slot extends keyof State>(state: State, slot: Slot) {
  return (value: State[Slot]) => {
    state[slot] = value
  }
}

export const store = Object.assign(top, {
  recycleState,
  qualityState,
  battery,
  getJzzydRecycleParam: setter(recycleState, 'jzzydRecycleParam'),
  getBatteryEntryingObj: setter(qualityState, 'batteryEntryingObj'),
  getOrderGoodsJson: setter(qualityState, 'orderGoodsJson'),
  getAuditArr: setter(qualityState, 'auditArr'),
  getzdsInfo: setter(qualityState, 'zdsInfo'),
  getBatteryInfo: setter(battery, 'batteryInfo'),
  getBatteryIndex: setter(battery, 'batteryIndex'),
  getEdMap: setter(top, 'edMap'),
  getJxsInfo: setter(top, 'jxsInfo'),
  getInventoryId: setter(top, 'inventoryId'),
  getInventoryInfo: setter(top, 'inventoryInfo'),
  getInventoryDataInfo: setter(top, 'inventoryDataInfo'),
  getSelectdAreaList: setter(top, 'selectdAreaList'),
  getCustomerInfo: setter(top, 'customerInfo'),
  getAGMremark: setter(top, 'AGMremark'),
  getR318Info: setter(top, 'r318Info'),
})
