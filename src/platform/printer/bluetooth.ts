export interface BluetoothDevice {
  deviceId: string
  name: string
  localName: string
}

export interface BluetoothService {
  uuid: string
  isPrimary: boolean
}

export interface BluetoothCharacteristic {
  uuid: string
  properties: { read: boolean; write: boolean; notify: boolean; indicate: boolean }
}

/** unsupported: this browser has no Bluetooth. off: the phone's Bluetooth is. */
export type BluetoothProblem = 'unsupported' | 'off' | 'failed'

/** Its message is meant for the user. */
export class BluetoothError extends Error {
  override name = 'BluetoothError'
  constructor(
    readonly kind: BluetoothProblem,
    message: string,
  ) {
    super(message)
  }
}

/** What browsers offer of Bluetooth, as far as printing needs it. */
interface RadioCharacteristic {
  uuid: string
  properties: { read: boolean; write: boolean; writeWithoutResponse: boolean; notify: boolean; indicate: boolean }
  readValue(): Promise<DataView>
  startNotifications(): Promise<unknown>
  writeValueWithResponse(bytes: BufferSource): Promise<void>
  writeValueWithoutResponse(bytes: BufferSource): Promise<void>
}
interface RadioService {
  uuid: string
  isPrimary: boolean
  getCharacteristics(): Promise<RadioCharacteristic[]>
}
interface RadioDevice {
  id: string
  name?: string
  gatt?: {
    connected: boolean
    connect(): Promise<{ getPrimaryServices(): Promise<RadioService[]> }>
    disconnect(): void
  }
}
export interface Radio {
  getAvailability(): Promise<boolean>
  requestDevice(options: { acceptAllDevices: true; optionalServices: (number | string)[] }): Promise<RadioDevice>
}

/** Browsers open only services that were named before: these are the ones that label printers have. */
const printerServices = [
  0x18f0,
  0xae30,
  0xfee7,
  0xff00,
  0xffe0,
  0xfff0,
  '49535343-fe7d-4ae5-8fa9-9fafd205e455',
  '6e400001-b5a3-f393-e0a9-e50e24dcca9e',
  'e7810a71-73ae-499d-8c15-faa9aef0c3f2',
]

/** The most that every link carries in one piece. */
const pieceSize = 20

interface Known {
  device: RadioDevice
  services: Map<string, { service: RadioService; characteristics: Map<string, RadioCharacteristic> }>
}

export function createBluetooth(radio = () => (navigator as Navigator & { bluetooth?: Radio }).bluetooth) {
  const known = new Map<string, Known>()
  let discovering = false
  let turn: Promise<unknown> = Promise.resolve()

  /** A device does one thing at a time: whatever is asked meanwhile waits for its turn. */
  function inTurn<Result>(action: () => Promise<Result>, problem: string) {
    const result = turn.then(action).catch(error => {
      throw error instanceof BluetoothError ? error : new BluetoothError('failed', problem)
    })
    turn = result.catch(() => {})
    return result
  }

  function find(deviceId: string) {
    const found = known.get(deviceId)
    if (!found?.device.gatt) throw new BluetoothError('failed', '蓝牙连接失败')
    return { ...found, gatt: found.device.gatt }
  }

  function characteristic(deviceId: string, serviceId: string, characteristicId: string) {
    const found = known.get(deviceId)?.services.get(serviceId)?.characteristics.get(characteristicId)
    if (!found) throw new BluetoothError('failed', '获取蓝牙服务失败')
    return found
  }

  const describe = ({ id, name = '' }: RadioDevice): BluetoothDevice => ({ deviceId: id, name, localName: name })

  return {
    async openAdapter() {
      const found = radio()
      if (!found) throw new BluetoothError('unsupported', '当前浏览器不支持蓝牙打印，请在安卓手机上用Chrome浏览器打开')
      if (!(await found.getAvailability())) throw new BluetoothError('off', '蓝牙初始化失败，请打开蓝牙')
    },

    async closeAdapter() {
      for (const { device } of known.values()) device.gatt?.disconnect()
      known.clear()
    },

    getAdapterState: async () => ({ available: Boolean(await radio()?.getAvailability()), discovering }),

    /**
     * The browser itself lists the devices around and reports the one that the user chooses, if any. It does so after
     * a tap only.
     */
    async startDiscovery(onFound: (devices: BluetoothDevice[]) => void) {
      const found = radio()
      if (!found) throw new BluetoothError('unsupported', '蓝牙适配器不可用')
      discovering = true
      try {
        const device = await found.requestDevice({ acceptAllDevices: true, optionalServices: printerServices })
        if (!known.has(device.id)) known.set(device.id, { device, services: new Map() })
        onFound([describe(device)])
      } catch (error) {
        // The user closed the list, or the last tap was too long ago for it to open: nothing is wrong with the adapter.
        if (!['NotFoundError', 'SecurityError'].includes((error as Error).name))
          throw new BluetoothError('failed', '蓝牙适配器不可用')
      } finally {
        discovering = false
      }
    },

    /** The browser ends its search with the user's choice. */
    async stopDiscovery() {},

    connect: (deviceId: string) => inTurn(async () => void (await find(deviceId).gatt.connect()), '蓝牙连接失败'),

    getServices: (deviceId: string) =>
      inTurn(async (): Promise<BluetoothService[]> => {
        const { gatt, services } = find(deviceId)
        const found = await (await gatt.connect()).getPrimaryServices()
        for (const service of found) services.set(service.uuid, { service, characteristics: new Map() })
        return found.map(({ uuid, isPrimary }) => ({ uuid, isPrimary }))
      }, '获取蓝牙服务失败'),

    getCharacteristics: (deviceId: string, serviceId: string) =>
      inTurn(async (): Promise<BluetoothCharacteristic[]> => {
        const entry = find(deviceId).services.get(serviceId)
        const found = (await entry?.service.getCharacteristics()) ?? []
        for (const one of found) entry!.characteristics.set(one.uuid, one)
        return found.map(({ uuid, properties: { read, write, writeWithoutResponse, notify, indicate } }) => ({
          uuid,
          properties: { read, write: write || writeWithoutResponse, notify, indicate },
        }))
      }, '获取蓝牙服务失败'),

    read: (deviceId: string, serviceId: string, characteristicId: string) =>
      inTurn(async () => characteristic(deviceId, serviceId, characteristicId).readValue(), '读取蓝牙数据失败'),

    notify: (deviceId: string, serviceId: string, characteristicId: string) =>
      inTurn(
        async () => void (await characteristic(deviceId, serviceId, characteristicId).startNotifications()),
        '读取蓝牙数据失败',
      ),

    /** Writes in pieces that every printer takes; what is written later goes out later. */
    write: (deviceId: string, serviceId: string, characteristicId: string, bytes: Uint8Array) =>
      inTurn(async () => {
        const target = characteristic(deviceId, serviceId, characteristicId)
        for (let at = 0; at < bytes.length; at += pieceSize) {
          const piece = bytes.slice(at, at + pieceSize)
          if (target.properties.write) await target.writeValueWithResponse(piece)
          else await target.writeValueWithoutResponse(piece)
        }
      }, '打印失败，请重新连接打印机'),

    /** Connected devices that offer one of these services. */
    getConnectedDevices: async (services: string[]) =>
      [...known.values()]
        .filter(({ device, services: own }) => device.gatt?.connected && services.some(uuid => own.has(uuid)))
        .map(({ device }) => describe(device)),
  }
}

/** The phone's Bluetooth LE. Every call fails with a `BluetoothError`. */
export const bluetooth = createBluetooth()
