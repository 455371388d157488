import { expect, test } from 'vitest'
import { roleHome } from '@/common/session/home'
import { classify, type ScannedCode } from '@/home/roleHome/scannedCode'
import { startPractice } from '../../practice'
import { withoutCamera } from '../sfa/scanner'
import { openDoors, type Door } from './doors'

const label = '/home/pages/warranty_index'

/** Who scans each kind of code, and what it opens. */
const kinds: Record<ScannedCode['kind'], [account: string, opens: Door['opens'], says?: string]> = {
  certifiedShop: ['shop', 'a dialog'],
  outOrder: ['provider', '/recycle/pages/batterySale/saleOrderDetail'],
  transferOrder: ['provider', '/recycle/pages/transAcc/transAccDet'],
  // An order that nobody has taken yet, or that somebody else delivers, asks first.
  salesOrder: ['provider', ['/sfa/pages/placeOrder/orderDetail-send', 'a dialog']],
  // So does a meeting that is over or elsewhere.
  meeting: ['shop', ['/home/pages/webView', 'a dialog']],
  battery: ['provider', label],
  unknown: ['provider', 'nothing', '抱歉，暂不支持扫描此二维码'],
}

/** The codes on /practice, as a member of the wholesale channel reads them. */
const reader = { userType: 'FWS', saleChannel: 'PF', hasPartner: true } as const
const codes = startPractice().areas.flatMap(area => area.codes.map(({ code }) => code))
const codesOf = (kind: string) =>
  [...codes, 'https://example.com/'].filter(code => classify(code, reader).kind === kind)

async function typeCode(code: string, quiet: () => Promise<void>) {
  document.querySelector<HTMLElement>('.top-row .cell')!.click()
  await quiet()
  const field = document.querySelector<HTMLInputElement>('.code-scanner input')!
  field.value = code
  field.dispatchEvent(new Event('input'))
  field.form!.requestSubmit()
}

test.each(Object.entries(kinds))('the home’s scanner knows the code "%s"', async (kind, [account, opens, says]) => {
  withoutCamera()
  const doors = await openDoors(account, roleHome)
  const samples = codesOf(kind)
  expect(samples).not.toEqual([])
  // Batteries have the same label in every area.
  for (const code of samples.slice(0, 6))
    await doors.go({ name: code, tap: () => typeCode(code, doors.quiet), opens, says })
  doors.finish()
})
