import { expect, test } from 'vitest'
import { createBluetooth, type Radio } from '@/platform/printer/bluetooth'

/** A printer with one service, which writes down what it gets. */
function printer(properties: Partial<Record<'write' | 'writeWithoutResponse', boolean>>) {
  const pieces: number[][] = []
  let busy = false
  async function take(bytes: BufferSource) {
    if (busy) throw new Error('one thing at a time')
    busy = true
    await new Promise(resolve => setTimeout(resolve, 1))
    busy = false
    pieces.push([...(bytes as Uint8Array)])
  }
  const characteristic = {
    uuid: 'out',
    properties: {
      read: false,
      write: false,
      writeWithoutResponse: false,
      notify: false,
      indicate: false,
      ...properties,
    },
    readValue: async () => new DataView(new ArrayBuffer(0)),
    startNotifications: async () => {},
    writeValueWithResponse: (bytes: BufferSource) => (properties.write ? take(bytes) : Promise.reject(new Error('no'))),
    writeValueWithoutResponse: take,
  }
  const service = { uuid: 'print', isPrimary: true, getCharacteristics: async () => [characteristic] }
  const gatt = {
    connected: false,
    connect: async () => {
      gatt.connected = true
      return { getPrimaryServices: async () => [service] }
    },
    disconnect: () => (gatt.connected = false),
  }
  const radio: Radio = {
    getAvailability: async () => true,
    requestDevice: async () => ({ id: 'p1', name: 'Label', gatt }),
  }
  return { radio, pieces, gatt }
}

test.each([{ write: true }, { writeWithoutResponse: true }])(
  'long commands go out in order, in pieces: %o',
  async way => {
    const { radio, pieces, gatt } = printer(way)
    const bluetooth = createBluetooth(() => radio)
    const found: string[] = []
    await bluetooth.startDiscovery(devices => found.push(...devices.map(({ deviceId }) => deviceId)))
    expect(found).toEqual(['p1'])
    await bluetooth.connect('p1')
    expect(await bluetooth.getServices('p1')).toEqual([{ uuid: 'print', isPrimary: true }])
    const [{ properties }] = await bluetooth.getCharacteristics('p1', 'print')
    expect(properties).toEqual({ read: false, write: true, notify: false, indicate: false })

    const first = Uint8Array.from({ length: 45 }, (_, at) => at)
    await Promise.all([
      bluetooth.write('p1', 'print', 'out', first),
      bluetooth.write('p1', 'print', 'out', Uint8Array.of(99)),
    ])
    expect(pieces.map(piece => piece.length)).toEqual([20, 20, 5, 1])
    expect(pieces.flat()).toEqual([...first, 99])

    expect(await bluetooth.getConnectedDevices(['print'])).toHaveLength(1)
    gatt.disconnect()
    expect(await bluetooth.getConnectedDevices(['print'])).toHaveLength(0)
  },
)

test('what can’t work says so', async () => {
  await expect(createBluetooth(() => undefined).openAdapter()).rejects.toMatchObject({ kind: 'unsupported' })
  const off = { ...printer({}).radio, getAvailability: async () => false }
  await expect(createBluetooth(() => off).openAdapter()).rejects.toMatchObject({
    kind: 'off',
    message: '蓝牙初始化失败，请打开蓝牙',
  })
  await expect(createBluetooth(() => off).connect('deviceId')).rejects.toMatchObject({ message: '蓝牙连接失败' })
})
