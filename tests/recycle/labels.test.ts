import { expect, test, vi } from 'vitest'
import { createBluetooth } from '@/platform/printer/bluetooth'
import { createPrinterDriver } from '@/recycle/labels/driver'
import { labelCommands } from '@/recycle/labels/label'
import { commandText, hexText, practicePrinter } from '../../practice/printer/radio'

test('the label of A1, byte for byte', () => {
  expect(labelCommands('A1').map(hexText)).toEqual([
    '53 49 5A 45 20 34 30 6D 6D 20 33 30 6D 6D 0D 0A',
    '47 41 50 20 30 0D 0A',
    '43 4C 53 0D 0A',
    '54 45 58 54 20 38 30 2C 31 35 2C 22 54 53 53 32 34 2E 42 46 32 22 2C 30 2C 31 2C 31 2C 22 41 31 22 0D 0A',
    '51 52 43 4F 44 45 20 38 30 2C 34 30 2C 51 2C 37 2C 41 2C 30 2C 22 41 31 22 0D 0A',
    '50 52 49 4E 54 20 31 2C 31 0D 0A',
  ])
})

test.each([
  ['旧电', 'BE C9 B5 E7'],
  ['（é', 'A3 A8 A8 A6'],
  ['\u3000', 'A1 A1'],
  ['a"\r\nCLS', '61 5C 5B 22 5D 43 4C 53'],
  // Their low bytes are a quote and a line feed.
  ['Ģ\u010a', '3F 3F'],
  ['🔋\ufffd', '3F 3F'],
])('the text %j is written as %s', (text, bytes) => {
  const [, , , line, code] = labelCommands(text)
  expect([hexText(line.slice(30, -3)), hexText(code.slice(22, -3))]).toEqual([bytes, bytes])
})

function setUp() {
  const printer = practicePrinter()
  const driver = createPrinterDriver(createBluetooth(() => printer.radio))
  const connect = async () => driver.connectPrinter((await driver.searchPrinter())!.deviceId)
  return { ...printer, driver, connect }
}

test('labels go to the place that can only be written, one after the other', async () => {
  const { driver, connect, labels, characteristics, gatt } = setUp()
  characteristics[0].readValue = () => Promise.reject(new Error('not permitted'))
  const target = await connect()
  await Promise.all(['A1', 'B2'].map(code => driver.print(target, labelCommands(code))))
  expect(labels).toEqual(['A1', 'B2'].map(code => labelCommands(code).flatMap(command => [...command])))
  expect(await driver.getPrinter()).toEqual(target)
  gatt.disconnect()
  expect(await driver.getPrinter()).toBeUndefined()
})

test('a device without such a place is no printer', async () => {
  const { driver, connect, characteristics } = setUp()
  characteristics[2].properties.indicate = true
  await expect(connect()).rejects.toThrow('蓝牙连接失败')
  expect(await driver.getPrinter()).toBeUndefined()
})

test('a failed write ends its label and forgets the printer', async () => {
  const { driver, connect, characteristics, labels } = setUp()
  const target = await connect()
  const write = vi.spyOn(characteristics[2], 'writeValueWithResponse').mockRejectedValueOnce(new Error('out of reach'))
  await expect(driver.print(target, labelCommands('A1'))).rejects.toThrow('打印失败，请重新连接打印机')
  expect(write).toHaveBeenCalledOnce()
  expect(await driver.getPrinter()).toBeUndefined()

  await driver.print(await connect(), labelCommands('B2'))
  expect(labels.map(commandText)).toEqual([expect.stringContaining('"B2"')])
  expect(driver.devices.value).toHaveLength(1)
})

test('a chooser that is closed or comes too late keeps the known printers; Bluetooth switched off does not', async () => {
  const { driver, connect, radio } = setUp()
  await connect()
  for (const name of ['NotFoundError', 'SecurityError']) {
    radio.requestDevice = () => Promise.reject(new DOMException('', name))
    expect(await driver.searchPrinter()).toBeUndefined()
    expect(driver.devices.value).toHaveLength(1)
  }
  radio.getAvailability = async () => false
  await expect(driver.searchPrinter()).rejects.toThrow('蓝牙初始化失败，请打开蓝牙')
  expect([driver.devices.value, await driver.getPrinter()]).toEqual([[], undefined])
})
