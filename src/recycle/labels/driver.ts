import { shallowRef } from 'vue'
import { bluetooth, BluetoothError, type BluetoothDevice } from '@/platform/printer/bluetooth'

/** Where labels are written to. */
export interface PrintTarget {
  deviceId: string
  serviceId: string
  characteristicId: string
}

const ignore = () => undefined

/** Finds, connects and feeds a label printer. What fails throws a `BluetoothError`. */
export function createPrinterDriver(link = bluetooth) {
  /** The named devices found since the adapter was opened. */
  const devices = shallowRef<BluetoothDevice[]>([])
  let printer: PrintTarget | undefined
  let queue: Promise<unknown> = Promise.resolve()

  /** The printer, while it is still connected. */
  async function getPrinter() {
    const target = printer
    const connected = target ? await link.getConnectedDevices([target.serviceId]) : []
    return connected.some(({ deviceId }) => deviceId === target?.deviceId) ? target : undefined
  }

  function remember(device: BluetoothDevice) {
    const isNew = !devices.value.some(({ deviceId }) => deviceId === device.deviceId)
    if (isNew && (device.name || device.localName)) devices.value = [...devices.value, device]
  }

  /**
   * Opens the browser's chooser; gives the device that the user chose there, if any.
   *
   * @param onSearch the phone has Bluetooth, and it is on
   */
  async function searchPrinter(onSearch?: () => void) {
    const chosen: BluetoothDevice[] = []
    try {
      await link.openAdapter()
      onSearch?.()
      const { available, discovering } = await link.getAdapterState()
      if (available && !discovering) await link.startDiscovery(found => chosen.push(...found))
    } catch (error) {
      await link.closeAdapter()
      devices.value = []
      printer = undefined
      throw error
    }
    chosen.forEach(remember)
    return chosen.at(0)
  }

  const stopSearch = () => link.stopDiscovery()

  /** What can be written but neither read nor listened to. The rest is read or switched on, as printers expect. */
  async function targetsIn(deviceId: string, serviceId: string) {
    const targets: PrintTarget[] = []
    // A service that gives nothing away does not keep the next from printing.
    for (const { uuid, properties } of (await link.getCharacteristics(deviceId, serviceId).catch(ignore)) ?? []) {
      if (properties.read) await link.read(deviceId, serviceId, uuid).catch(ignore)
      else if (properties.notify || properties.indicate) await link.notify(deviceId, serviceId, uuid).catch(ignore)
      else if (properties.write) targets.push({ deviceId, serviceId, characteristicId: uuid })
    }
    return targets
  }

  /** Gives the first place to write to, for the label that waits; later labels go to the last one. */
  async function connectPrinter(deviceId: string) {
    printer = undefined
    await Promise.all([link.connect(deviceId), stopSearch()])
    const targets: PrintTarget[] = []
    for (const { uuid, isPrimary } of await link.getServices(deviceId))
      if (isPrimary) targets.push(...(await targetsIn(deviceId, uuid)))
    if (!targets.length) throw new BluetoothError('failed', '蓝牙连接失败')
    printer = targets.at(-1)
    return targets[0]
  }

  /** Labels never mix, and one that broke off is not finished: "PRINT" would put out half of it. */
  function print({ deviceId, serviceId, characteristicId }: PrintTarget, commands: Uint8Array[]) {
    const written = queue.then(async () => {
      for (const command of commands) await link.write(deviceId, serviceId, characteristicId, command)
    })
    // After a failure the next label offers the choice again.
    queue = written.catch(() => (printer = undefined))
    return written
  }

  return { devices, getPrinter, searchPrinter, stopSearch, connectPrinter, print }
}

/** One for the whole app: a printer stays connected from page to page. */
export const wxPrinterDriver = createPrinterDriver()
