import { afterEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { settings } from '@/app/settings'
import { goBack, openPage, renewPage, topPage } from '@/app/stack'
import { cardCodes } from '../../practice/cards/cards'
import { sceneOf } from '../../practice/cards/record'
import { labelled } from '../../practice/cloud/goods'
import { isOn, openApp, says, tap } from '../app'

const isScanned = 'order member.service/queryWeixinIsScan'
const lookUp = 'order electronicWarranty.service/queryBaseElectronicWarrantyCardByBatteryBatchNumber'
const followCode = 'order weixin.public.service/getWeixinPublicCode'
const { followed } = cardCodes
const battery = (code: string) => `/home/pages/warranty_index?s=${code}&did=400201&businessType=3`
const showCode = (code: string) => openPage('/home/pages/qrCode', { s: `P${code}`, code, did: '400201' })
const form = '/home/pages/warranty_add'
const picture = page.getByRole('img', { name: '车主二维码' })

afterEach(() => {
  vi.unstubAllGlobals()
  settings.scanSocket = ''
})

test('the form opens once the owner has scanned, and again on the way back', async () => {
  const practice = await openApp(battery(followed), 'shop')
  await tap('生成电子全国联保卡')
  await expect.element(picture).toHaveAttribute('src', expect.stringContaining(sceneOf(followed)))
  practice.world.ownerScans.set(sceneOf(followed), 2)
  await isOn(form)
  await page.getByPlaceholder('请填写车主电话').fill('13912345678')
  const asked = practice.sent(isScanned).length
  await goBack()
  await isOn('/home/pages/qrCode')
  await isOn(form)
  expect(practice.sent(isScanned)).toHaveLength(asked + 1)
  await expect.element(page.getByPlaceholder('请填写车主电话')).toHaveValue('13912345678')
})

test('an owner without cards left is told once', async () => {
  const code = labelled[2].QrCode
  const practice = await openApp(battery(code), 'shop')
  practice.world.ownerScans.set(sceneOf(code), 2)
  showCode(code)
  await says('该微信号生成的蓄电池电子全国联保卡数量已超限额，请使用其他微信号扫码生成电子全国联保卡')
  // The phone sleeps and wakes up over the message.
  const asked = practice.sent(isScanned).length
  const hidden = vi.spyOn(document, 'hidden', 'get')
  for (const isHidden of [true, false]) {
    hidden.mockReturnValue(isHidden)
    document.dispatchEvent(new Event('visibilitychange'))
  }
  hidden.mockRestore()
  await expect.poll(() => practice.sent(isScanned).length, { timeout: 9000 }).toBeGreaterThan(asked + 1)
  expect(page.getByRole('alertdialog').elements()).toHaveLength(1)
  await tap('确定')
  await isOn('/home/pages/warranty_index')
})

test('a refused code says why and can be asked for again', async () => {
  const practice = await openApp(battery(followed), 'shop')
  practice.refuse(followCode, '')
  showCode(followed)
  await says(`获取数据(${followed})失败，请重试！`)
  practice.restore(followCode)
  await tap('重试')
  await expect.element(picture).toBeVisible()

  picture.element().dispatchEvent(new Event('error'))
  await tap('二维码加载失败，点击重试')
  await expect.element(picture).toBeVisible()
})

test('a message on the socket asks at once; no socket outlives its page', async () => {
  const sockets: FakeSocket[] = []
  class FakeSocket {
    sent: string[] = []
    closed = false
    onopen?: () => void
    onmessage?: () => void
    constructor(readonly address: string) {
      sockets.push(this)
    }
    send = (text: string) => void this.sent.push(text)
    close = () => void (this.closed = true)
  }
  vi.stubGlobal('WebSocket', FakeSocket)
  settings.scanSocket = 'wss://order.example.com/scan'
  const practice = await openApp(battery(followed), 'shop')
  showCode(followed)
  await expect.element(picture).toBeVisible()
  const [socket] = sockets
  socket.onopen!()
  expect([socket.address, socket.sent]).toEqual([settings.scanSocket, [`scan_${sceneOf(followed)}`]])
  const asked = practice.sent(isScanned).length
  practice.override(isScanned, () => ({ biz: { returnCode: 1 } }))
  socket.onmessage!()
  socket.onmessage!()
  await isOn(form)
  expect(practice.sent(isScanned).length).toBe(asked + 2)
  await goBack(2)
  await expect.poll(() => socket.closed).toBe(true)

  // Nor does one outlive a page that begins anew, as after a new log-in.
  showCode(followed)
  await expect.poll(() => sockets.length).toBe(2)
  renewPage(topPage()!)
  await expect.poll(() => sockets.map(({ closed }) => closed)).toEqual([true, true, false])
  await goBack()

  // The next page is left before its scene has come.
  let answer = () => {}
  const held = new Promise<void>(resolve => (answer = resolve))
  practice.override(lookUp, async (_, next) => {
    await held
    return next()
  })
  showCode(followed)
  await expect.element(page.getByRole('heading', { name: '出示此二维码给车主微信扫一扫' })).toBeVisible()
  await goBack()
  const codes = practice.sent(followCode).length
  answer()
  await expect.poll(() => practice.sent(followCode).length).toBe(codes + 1)
  expect(sockets).toHaveLength(3)
})
