import { beforeEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { settings } from '@/app/settings'
import { goBack, topPage } from '@/app/stack'
import { pressBack } from '@/app/wayOut'
import { scannedBattery, handedCard } from '@/home/warranty/records'
import { startPractice } from '../../practice'
import { batchOf, cardBattery, cardCodes } from '../../practice/cards/cards'
import { labelAddress } from '../../practice/cloud/goods'
import { no, ok } from '../../practice/replies'
import { button, isOn, openApp, says, tap } from '../app'

const lookUp = 'order electronicWarranty.service/queryBaseElectronicWarrantyCardByBatteryBatchNumber'
const manual = 'sfa goodsInstructions/queryInstructionsInfo'
const check = 'battery appBtService/checkGoodsBarCode'
const battery = '/home/pages/warranty_index'
const { plain, withCard, followed, fitted, foreign } = cardCodes

const openBattery = (code: string, account = 'shop', practice = startPractice()) =>
  openApp(`${battery}?s=${code}&did=400201&businessType=3`, account, practice)

let skipped = 0
const now = performance.now.bind(performance)
beforeEach(() => {
  const clock = vi.spyOn(performance, 'now').mockImplementation(() => now() + skipped)
  return () => clock.mockRestore()
})

async function scan(text: string) {
  // Two taps within a second count as one.
  skipped += 1000
  await button('扫一扫').first().click()
  await tap('输入编码')
  await page.getByPlaceholder('请输入编码').fill(text)
  await tap('确定')
  await isOn(battery)
}

test('a shop scans batteries on its home: one has its card, the other gets one', async () => {
  const opened = openApp('/home/pages/newHome', 'shop')
  localStorage.setItem('guideFlagMenu', 'true')
  const practice = await opened
  await scan(labelAddress(withCard))
  await says('编码第4次被查询，联保卡已生成')
  await tap('查看电子全国联保卡')
  await isOn('/home/pages/warranty_info')
  for (const text of ['Orvel', '鄂A8K206', '13700000002', '江岸区宏顺汽车维修店', '其他', '车主要求周末到店复检'])
    await says(text)
  expect(practice.sent(lookUp)).toMatchObject([
    { qrCode: withCard, flag: '-1', did: '400201' },
    { qrCode: batchOf(withCard) },
    { qrCode: batchOf(withCard) },
  ])
  goBack()
  // Each show asks anew.
  await says('编码第5次被查询，联保卡已生成')
  goBack()

  await scan(plain)
  await says('编码第1次被查询,还未生成联保卡')
  await tap('生成电子全国联保卡')
  await isOn('/home/pages/warranty_add')
  expect(topPage()!.query).toEqual({
    s: batchOf(plain),
    did: '400201',
    businessType: '3',
    fgk_field: '普通乘用车',
    sku: 'KS-AGM60-L2',
  })
  expect(handedCard(batchOf(plain))).toMatchObject({ batteryModel: 'AGM60-L2', fgk_gs_brand: 'Karsto' })
})

const [issue, view, readManual, trace, instalments] = [
  '生成电子全国联保卡',
  '查看电子全国联保卡',
  '查询电子说明书',
  '电池追溯',
  '白条分期收款',
]
test.each([
  ['shop', plain, '4', [readManual, trace, issue]],
  ['provider', plain, '0', [readManual, trace, instalments, issue]],
  // Its goods have no manual.
  ['provider', withCard, '2', [trace, instalments, view]],
  ['manager', plain, '1', [readManual, trace]],
  ['manager', withCard, '3', [trace, instalments, view]],
  ['engineer', plain, '0', [trace, instalments]],
  ['engineer', withCard, '', [trace]],
])('what a %s may do with %s after the instalment check %s', async (account, code, type, names) => {
  const practice = startPractice()
  practice.override(check, () => ok({ type }))
  await openBattery(code, account, practice)
  const shown = () =>
    page
      .getByRole('main')
      .getByRole('button')
      .elements()
      .map(element => element.textContent.trim())
  await vi.waitFor(() => expect(practice.sent(manual).length + practice.sent(check).length).toBe(2))
  await expect.poll(shown).toEqual(names)
})

test('some batteries get no card here, others after their owner has followed the account', async () => {
  await openBattery(fitted)
  await tap(issue)
  await says('该类型的蓄电池不能生成电子全国联保卡')
  expect(topPage()!.path).toBe(battery.slice(1))

  await openBattery(followed)
  await tap(issue)
  await isOn('/home/pages/qrCode')
  expect(topPage()!.query).toEqual({ s: batchOf(followed), code: followed, did: '400201', businessType: '3' })
  expect(handedCard(batchOf(followed))).toBeDefined()
})

test('a battery for other cars than those with a parking air conditioner says so', async () => {
  settings.noParkingSkus.push('KS-AGM60-L2')
  await openBattery(plain)
  await says('不适用于驻车空调车辆')
  settings.noParkingSkus.pop()
})

test('a code that nobody knows, and one that could not be read, can be tried again', async () => {
  for (const code of [foreign, 'XX-1']) {
    const practice = await openBattery(code)
    await says(`您输入的批次号(${code})在系统未查询到对应的电池型号!`)
    await says(`您输入的批次号("${code}")在系统未查询到对应的电池型号!`)
    expect([...practice.sent(manual), ...practice.sent(check)]).toEqual([])
  }
  const practice = startPractice()
  practice.refuse(lookUp, '系统繁忙')
  await openBattery(plain, 'shop', practice)
  await says(`获取数据(${plain})失败，请重试！`)
  practice.lose(lookUp)
  await tap('重试')
  await says('网络异常')
  practice.restore(lookUp)
  await tap('重试')
  await says('编码第1次被查询,还未生成联保卡')
})

test('what is on the screen outlasts a later look-up that fails, and is what the form gets', async () => {
  const practice = await openBattery(plain)
  for (const fail of [
    () => practice.refuse(lookUp, '系统繁忙'),
    () => practice.lose(lookUp),
    () => practice.override(lookUp, () => ({ biz: { returnCode: '101' } })),
  ]) {
    await tap(trace)
    await isOn('/home/pages/batteryInfo')
    fail()
    const before = practice.sent(lookUp).length
    goBack()
    await vi.waitFor(() => expect(practice.sent(lookUp)).toHaveLength(before + 1))
    await expect.element(button(issue)).toBeVisible()
  }
  await says(`您输入的批次号(${plain})在系统未查询到对应的电池型号!`)
  practice.restore(lookUp)
  await tap(issue)
  await isOn('/home/pages/warranty_add')
  expect(handedCard(batchOf(plain))?.electronicWarrantyCardId).toBeTruthy()
})

test('a card issued meanwhile turns the button; only a missing record is called unknown', async () => {
  const practice = await openBattery(plain)
  await tap(trace)
  await isOn('/home/pages/batteryInfo')
  cardBattery(practice.world, plain)!.card = { dealerId: '400201', time: '', carOwnerMobile: '', useType: '9' }
  goBack()
  await expect.element(button(view)).toBeVisible()
  practice.refuse(lookUp, '系统繁忙')
  await tap(view)
  await says('系统繁忙')
  practice.lose(lookUp)
  await tap(view)
  await says('网络异常')
  practice.override(lookUp, () => ({ biz: { returnCode: '101' } }))
  await tap(view)
  await isOn('/home/pages/warranty_empty')
  await says(`您输入的批次号("${batchOf(plain)}")在系统未查询到对应的电池型号!`)
})

test('a battery goes on to its instalment sale; a failed check offers none', async () => {
  const practice = startPractice()
  practice.override(check, () => ok({ type: '0' }))
  practice.override(manual, () => no('系统繁忙'))
  await openBattery(plain, 'provider', practice)
  await says('服务异常，请稍后再试')
  await expect.element(button(readManual)).toBeVisible()
  expect(practice.sent(check)).toEqual([{ userId: '100101', goodsBarCode: plain, sku: 'KS-AGM60-L2' }])
  await tap(instalments)
  await isOn('/partner/pages/jdbt/installment')
  expect(topPage()!.query).toEqual({ sku: 'KS-AGM60-L2' })
  expect(scannedBattery.get()).toMatchObject({ batteryBatchNumber: batchOf(plain), fgk_goods_sku: 'KS-AGM60-L2' })
  practice.refuse(check, '系统繁忙')
  goBack()
  await expect.element(button(trace)).toBeVisible()
  await expect.element(button(instalments)).not.toBeInTheDocument()
})

test('from a card that was just saved the shop goes back to where it scans', async () => {
  const weburl = `{origin}/order/app/electronicWarranty/warranty_info.jsp?s=${batchOf(withCard)}`
  await openApp('/partner/pages/psH5/psd', 'shop', undefined, { weburl })
  await expect.element(page.getByTitle('网页')).toBeVisible()
  pressBack()
  await isOn('/home/pages/newHome')
})
