import { expect, onTestFinished, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { stack } from '@/app/stack'
import { pressBack } from '@/app/wayOut'
import { pause } from '@/common/navigation/pause'
import { scannedIds } from '@/recycle/storage/run'
import { gatheredGroups } from '@/recycle/warehouse/gathered'
import { startPractice } from '../../practice'
import { types } from '../../practice/oldBatteries/catalogue'
import { batteryCode } from '../../practice/oldBatteries/stock'
import { sampleLoad, sampleTransfers } from '../../practice/oldBatteries/transferSamples'
import { commandText, installRadio, practicePrinter } from '../../practice/printer/radio'
import { button, isOn, openApp, reloadApp, says, tap } from '../app'

const batteryPage = '/recycle/pages/oldBatLibrary/batDetails'
const palletPage = '/recycle/pages/oldBatLibrary/tpList'
const countPage = '/recycle/pages/transAcc/ScanCodeStorage'
const getGoods = 'battery orderAppService/getGoods'
const getPallet = 'battery orderAppService/getGoodsListByTpNo'
const getCounts = 'battery orderAppService/getScanGoodsType'
const getRecord = 'battery goodsAppController/queryGoodsInfoById'
const affirm = 'battery orderAppService/affirmTransferOrder'

const toId = sampleTransfers.toStore
const { pallet, onPallet, singles, otherPallet, onOtherOrder, onNoOrder } = sampleLoad
const palletRun = (order = toId) => ({ storageRuns: { [order]: { batteries: onPallet, pallets: [pallet] } } })
const details = (id: string, mode: string) => `${batteryPage}?goodsId=${id}&goodsHsNo=${batteryCode(id)}&${mode}`

async function scan(code: string, opener = '继续扫码') {
  await tap(opener)
  await tap('输入编码')
  await page.getByPlaceholder('请输入编码').fill(code)
  await tap('确定')
}

test('a load is taken in by scanning, and no scan is lost at a reload', async () => {
  const practice = startPractice()
  const second = 'T2500000033'
  practice.world.stockBatteries.find(battery => battery.goodsId === singles[0])!.goodsTpNo = second
  await openApp('/recycle/pages/transAcc/transAcc', 'plant', practice)

  await scan(pallet, '扫码入库')
  await isOn(palletPage)
  await says(`编码：${batteryCode(onPallet[1])}`)
  await scan(second)
  await says(`托盘码${second}`)
  await reloadApp()
  await says(`编码：${batteryCode(singles[0])}`)
  await scan(second)
  await says('此托盘码已扫')

  await scan(batteryCode(singles[1]))
  await isOn(batteryPage)
  await scan(batteryCode(onNoOrder))
  await says('该电池不属入此转运单,是否入库？')
  await tap('确定')
  await says(batteryCode(onNoOrder))
  await reloadApp()
  await says(batteryCode(onNoOrder))

  await tap('扫码完成')
  await says('待入库5只，已扫码4只')
  await reloadApp()
  await says('待入库1只，已扫码0只')
  await tap('确认入库')
  await page.getByPlaceholder('请输入毛重').fill('20')
  await page.getByPlaceholder('请输入净重').fill('11.80')
  await page.getByPlaceholder('请输入结算金额').fill('109150')
  await tap('确认入库并结算')
  practice.loseAnswer(affirm)
  await tap('确定')
  await isOn('/recycle/pages/transAcc/subTransAcc')
  const goodsArray = [...onPallet, singles[0], singles[1], onNoOrder].join(',')
  expect(practice.sent(affirm)).toMatchObject([{ toId, type: '2', goodsArray }])
  expect(scannedIds(toId)).toEqual([])
})

test('an interrupted run goes on where it was left, or begins anew', async () => {
  const practice = startPractice()
  // Lists name their records by numbers, addresses by text.
  practice.override('battery orderAppService/getOrderList', async (_request, next) => {
    const reply = await next<{ data: { toId: unknown }[] }>()
    return { ...reply, data: reply.data.map(row => ({ ...row, toId: Number(row.toId) })) }
  })
  const list = '/recycle/pages/transAcc/transAcc'
  await openApp(list, 'plant', practice)
  await scan(pallet, '扫码入库')
  await isOn(palletPage)
  pressBack()
  await isOn(list)

  await tap('扫码入库')
  await says('继续上次扫码？')
  await tap('继续')
  await isOn(countPage)
  await says('待入库5只，已扫码2只')
  pressBack()
  await isOn(list)

  await tap('扫码入库')
  await scan(batteryCode(singles[0]), '重新扫码')
  await isOn(batteryPage)
  expect(scannedIds(toId)).toEqual([singles[0]])
})

test('a load that is stored whole leaves the scans of another alone', async () => {
  const other = sampleTransfers.inTransit
  const practice = startPractice()
  practice.world.transfers.get(other)!.status = 30
  await openApp(`/recycle/pages/transAcc/confirmStorage?toId=${other}&num=1`, 'plant', practice, palletRun())
  await page.getByPlaceholder('请输入毛重').fill('14')
  await page.getByPlaceholder('请输入净重').fill('6.1')
  await page.getByPlaceholder('请输入结算金额').fill('56425')
  await tap('确认入库并结算')
  await tap('确定')
  await isOn('/recycle/pages/transAcc/subTransAcc')
  expect(scannedIds(toId)).toEqual(onPallet)
})

test('scans that are turned down leave the run as it is', async () => {
  const practice = await openApp(`${countPage}?toId=${toId}`, 'plant', undefined, palletRun())
  const otherOrder = practice.world.transfers.get(sampleTransfers.inTransit)!.toNo
  for (const [code, text] of [
    [pallet, '此托盘码已扫'],
    [otherPallet, '该托盘不属入此转运单'],
    [batteryCode(onPallet[0]), '该电池已扫描过'],
    ['AT1005', '该托盘不属入此转运单'],
    [batteryCode(onOtherOrder), `该电池属入转运单：${otherOrder}`],
    ['x?s=at1005', '未查询到该电池'],
  ]) {
    await scan(code)
    await says(text)
  }
  expect(practice.sent(getPallet)).toMatchObject([{ goodsTpNo: otherPallet }, { goodsTpNo: 'AT1005' }])
  expect(practice.sent(getGoods).at(-1)).toMatchObject({ goodsHsNo: 'x?s=at1005' })

  await scan(batteryCode(onNoOrder))
  await says('该电池不属入此转运单,是否入库？')
  await tap('取消')
  practice.refuse(getPallet, '托盘已锁定')
  await scan(otherPallet)
  await says('托盘已锁定')
  practice.lose(getGoods)
  await scan(batteryCode(singles[0]))
  await says('网络异常')
  expect([scannedIds(toId), stack.length]).toEqual([onPallet, 1])
})

test('counts that did not come are asked for again, and nothing scanned confirms nothing', async () => {
  const practice = startPractice()
  practice.lose(getCounts)
  // The scans of another order don't count here.
  await openApp(`${countPage}?toId=${toId}`, 'plant', practice, palletRun(sampleTransfers.inTransit))
  await expect.element(page.getByText('网络异常')).toBeVisible()
  practice.restore()
  await tap('确认入库')
  await says('没有已扫码的电池，请继续扫码')
  await says('待入库5只，已扫码0只')
})

test('the counts follow what was scanned on a later page, or give way', async () => {
  const practice = await openApp(`${countPage}?toId=${toId}`, 'plant', undefined, palletRun())
  await says('待入库5只，已扫码2只')
  await scan(batteryCode(singles[0]))
  await isOn(batteryPage)
  pressBack()
  await says('待入库5只，已扫码3只')

  await scan(batteryCode(singles[1]))
  await isOn(batteryPage)
  practice.refuse(getCounts, '系统繁忙')
  pressBack()
  await says('系统繁忙')
  await expect.element(page.getByText('已扫码3只')).not.toBeInTheDocument()
  practice.restore()
  await tap('确认入库')
  await isOn('/recycle/pages/transAcc/confirmStorage')
  expect(stack.at(-1)?.query).toMatchObject({ num: '4' })
})

test('the battery page takes batteries only, and never shows the former one for the next', async () => {
  const practice = await openApp(details(singles[0], `toId=${toId}`), 'plant')
  await scan(pallet)
  await says('未查询到该电池')
  expect(practice.sent(getPallet)).toEqual([])

  practice.refuse(getRecord, '系统繁忙')
  await scan(batteryCode(singles[1]))
  await says('扫码成功')
  await says('系统繁忙')
  await expect.element(page.getByText(batteryCode(singles[0]))).not.toBeInTheDocument()
  expect(scannedIds(toId)).toEqual([singles[1]])
  await page.getByRole('tab', { name: '流转信息' }).click()
  await says(/【装车】/)

  await openApp(details(singles[0], `toId=${toId}`), 'provider')
  await says(batteryCode(singles[0]))
  await expect.element(button('继续扫码')).not.toBeInTheDocument()
})

test('batteries are gathered for a pallet, each once, and only from a record that came', async () => {
  const gathered = () => gatheredGroups().map(({ typeName, info }) => [typeName, ...info.map(one => one.goodsId)])
  const practice = startPractice()
  practice.refuse(getRecord, '系统繁忙')
  await openApp(details('950009', 'tp=1'), 'provider', practice)
  await says('系统繁忙')
  practice.lose(getRecord)
  await tap('扫码完成')
  await says('网络异常')
  practice.restore()

  await scan(batteryCode('950001'), '继续扫码添加')
  await says('电池库未查询到此条码')
  expect(gathered()).toEqual([])
  await scan(batteryCode('950009'), '继续扫码添加')
  await says('此电池已扫描')
  await scan(batteryCode('950008'), '继续扫码添加')
  await says(batteryCode('950008'))
  await reloadApp()
  await tap('扫码完成')
  await isOn('/recycle/pages/oldBatLibrary/addTp')
  expect(gathered()).toEqual([
    [types.below80, '950009'],
    [types.above80, '950008'],
  ])
})

test('a label is printed after an intake, and again from the battery page', async () => {
  const { radio, labels, gatt } = practicePrinter()
  onTestFinished(installRadio(radio))
  const closed = new DOMException('', 'NotFoundError')
  const chooser = vi.spyOn(radio, 'requestDevice').mockRejectedValueOnce(closed)
  const code = batteryCode('950009')
  await openApp(`/recycle/pages/batterRecycle/inStoreSucc?dianchi=${code}&goodsId=950009`, 'provider')

  await tap('立即打印')
  await says('选择蓝牙打印设备')
  await page.getByRole('button', { name: '搜寻蓝牙设备' }).click()
  await says('打印机连接成功，开始打印')
  await expect.poll(() => labels.map(commandText)).toEqual([expect.stringContaining(`QRCODE 80,40,Q,7,A,0,"${code}"`)])

  await tap('查看详情')
  await button('打印旧电条码').dblClick()
  await pause(1000)
  expect(labels).toHaveLength(2)
  expect(chooser).toHaveBeenCalledTimes(2)

  gatt.disconnect()
  chooser.mockRejectedValueOnce(closed)
  await tap('打印旧电条码')
  await page.getByRole('button', { name: '练习打印机' }).click()
  await expect.poll(() => labels).toEqual([labels[0], labels[0], labels[0]])
})
