import type { Radio } from '@/platform/printer/bluetooth'

/** The cookie that switches the practice printer on: entering as another account empties the browser's storage. */
export const printerCookie = 'practicePrinter=on'

type Property = 'read' | 'write' | 'notify' | 'indicate'

const labelEnd = 'PRINT 1,1\r\n'

export const commandText = (bytes: number[]) => new TextDecoder('gbk').decode(Uint8Array.from(bytes))
export const hexText = (bytes: Iterable<number>) =>
  [...bytes].map(byte => byte.toString(16).toUpperCase().padStart(2, '0')).join(' ')

/**
 * A label printer behind a browser's Bluetooth, which is always the one chosen. Like a real one it has places that
 * take no labels, and refuses long pieces.
 */
export function practicePrinter(onLabel?: (bytes: number[]) => void) {
  /** The bytes of each label that came out. */
  const labels: number[][] = []
  let pending: number[] = []

  async function take(piece: BufferSource) {
    if (!gatt.connected || piece.byteLength > 20) throw new DOMException('GATT operation failed', 'NetworkError')
    pending.push(...(piece as Uint8Array))
    if (!commandText(pending).endsWith(labelEnd)) return
    labels.push(pending)
    onLabel?.(pending)
    pending = []
  }

  function characteristic(uuid: string, ...has: Property[]) {
    const write = uuid === 'labels' ? take : async () => {}
    const none = { read: false, write: false, writeWithoutResponse: false, notify: false, indicate: false }
    return {
      uuid,
      properties: { ...none, ...Object.fromEntries(has.map(name => [name, true])) },
      readValue: async () => new DataView(new ArrayBuffer(0)),
      startNotifications: async () => {},
      writeValueWithResponse: write,
      writeValueWithoutResponse: write,
    }
  }

  const characteristics = [
    characteristic('settings', 'read', 'write'),
    characteristic('status', 'notify', 'write'),
    characteristic('labels', 'write'),
  ]
  const service = { uuid: 'printing', isPrimary: true, getCharacteristics: async () => characteristics }
  const gatt = {
    connected: false,
    async connect() {
      gatt.connected = true
      return { getPrimaryServices: async () => [service] }
    },
    disconnect() {
      gatt.connected = false
      pending = []
    },
  }
  const radio: Radio = {
    getAvailability: async () => true,
    requestDevice: async () => ({ id: 'practice', name: '练习打印机', gatt }),
  }
  return { radio, labels, gatt, characteristics }
}

/** Puts a radio in the place of the browser's own; gives the way back. */
export function installRadio(radio: Radio | undefined) {
  Object.defineProperty(navigator, 'bluetooth', { value: radio, configurable: true })
  return () => void Reflect.deleteProperty(navigator, 'bluetooth')
}
