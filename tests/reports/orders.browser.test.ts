/*
 * Drives the order pages in a browser against a practice backend, and checks both what the user
 * sees and what the backend received. openApp starts the app for an account and gives back the
 * practice, whose world holds the records and whose sent lists the requests to an endpoint.
 * Several tests change that world behind the page, or let a request be refused or lost, and then
 * follow how the page recovers. Neither world nor sent waits for the page, so a visible sign of
 * the finished step is awaited before they are read.
 */
import { expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { topPage } from '@/app/stack'
import { monthOf } from '@/common/values/dates'
import { startPractice } from '../../practice'
import { dayText } from '../../practice/oldBatteries/prices'
import type { Practice } from '../../practice/practice'
import { orderOf } from '../../practice/reports/records'
import { orders, people, platforms } from '../../practice/reports/samples'
import { button, isOn, openApp, reloadApp, says, tap } from '../app'

const pages = '/recycle/pages/ReportOrder/'
const list = 'battery orderAppService/queryReportOrderList'
const edit = 'battery reportOrderService/editReportOrder'

const numberOf = ({ world }: Practice, bbId: string) => orderOf(world, bbId)!.head.bbNo
/**
 * Reads the plates from the backend's records, not from the page, and from the first entry alone.
 */
const platesOf = ({ world }: Practice, bbId: string) =>
  orderOf(world, bbId)!.entries[0].bbSupplierDriverInfoJson.map(line => line.driverCarLicense)
const rows = () => page.getByRole('article')
const plate = () => page.getByPlaceholder('请输入车牌号码')
const lacks = (name: string) => expect.element(button(name)).not.toBeInTheDocument()
const openOrder = (bbId: string, account = 'transferPoint', more = '') =>
  openApp(`${pages}ReportOrder?bbId=${bbId}${more}`, account)

test('a supplier finds an order under its month and changes a vehicle', async () => {
  const practice = await openApp('/recycle/pages/tabBar/batterySale/batterySaleSCZX?type=FWSFQBB', 'transferPoint')
  await says(/^绿循谷城平台/)
  await tap('报备单列表')
  await says('电池剩余吨数：344.5')
  // Builds the month's heading from a day, as in 2025-03-18 to 2025-03 to 2025年03月.
  await says(`${dayText(3).slice(0, 7).replace('-', '年')}月`)
  const row = rows().filter({ hasText: numberOf(practice, orders.partlyArrived) })
  await expect.element(row).toHaveTextContent(/部分签到\s*汽车：48.12345吨\s*电动车：12吨\s*非电动车：0吨/)
  await row.click()

  await says('冀A7K216')
  await tap('+录入')
  await plate().fill(' 冀A00001 ')
  // The order came with two vehicles, so the typed one is the third and another is refused. The
  // spaces around the plate must not reach the record.
  await tap('+录入')
  await says('报备单只能添加三条司机数据')
  await button('删除').first().click()
  await says('是否删除该司机？')
  await tap('确定')
  await tap('提交')
  await says('提交成功')
  await isOn(pages + 'ReportOrderList')
  // The list is read again on the way back, or it would still show the order as it was before the
  // change. The request may follow the page, hence the poll.
  await expect.poll(() => practice.sent(list)).toHaveLength(2)

  expect(platesOf(practice, orders.partlyArrived)).toEqual(['鄂F3M908', '冀A00001'])
  const [{ supplierInfoJson, ...head }] = practice.sent(edit)
  // The weight is the sum of the three kinds in the row: 48.12345 + 12 + 0 = 60.12345. The entries
  // travel as JSON text within the request, so they are parsed separately below.
  expect(head).toMatchObject({ bbId: orders.partlyArrived, bbWeight: '60.12345', bbType: '0', bbRecordId: '200103' })
  const [entry] = JSON.parse(supplierInfoJson)
  expect(entry).not.toHaveProperty('settlementTaxNo')
  expect(entry.bbSupplierDriverInfoJson[1]).not.toHaveProperty('type')
})

test("a manager's list is filtered, searched and reset, and a negotiated order opens its own page", async () => {
  const practice = await openApp(`${pages}ReportOrderList?type=YWJLFQBB&current=1`, 'manager')
  await says('暂无数据')
  await page.getByRole('tab', { name: '绿循谷城平台' }).click()
  await expect.poll(() => rows().elements()).toHaveLength(4)
  // The first request belongs to the platform that the address opened, the second to the tapped
  // tab.
  expect(practice.sent(list).map(({ reportId }) => reportId)).toEqual([platforms.unreleased, platforms.main])

  await tap('筛选')
  await tap('已完成')
  await tap('未签到')
  await tap('确定')
  await expect.poll(() => rows().elements()).toHaveLength(1)
  // Both ticked states go out in one request, joined by a comma. The period runs from the first
  // day of the month before last to the end of today. As toEqual compares the whole request, an
  // additional parameter with a value fails here too.
  expect(practice.sent(list).at(-1)).toEqual({
    bbApplyId: people.manager,
    bbRecordPlatform: 'SCZX',
    startTime: `${monthOf(Date.now(), -2)}-01 00:00:00`,
    endTime: `${dayText()} 23:59:59`,
    keySearch: '',
    reportId: platforms.main,
    bbStatus: '2,5',
    page: '1',
    limit: '500',
  })

  await page.getByRole('searchbox').fill('汉江')
  await userEvent.keyboard('{Enter}')
  await tap('筛选')
  // The reset clears the states but leaves the search text, which the next request still carries.
  await tap('重置')
  await expect.poll(() => rows().elements()).toHaveLength(2)
  expect(practice.sent(list).at(-1)).toMatchObject({ bbStatus: '', keySearch: '汉江' })

  await rows().filter({ hasText: '一单一议' }).click()
  await isOn(pages + 'moreTransferDetail')
  expect(topPage()!.query).toEqual({ bbId: orders.negotiatedFilled })
})

test('a position beyond the platforms ends the list without asking for orders', async () => {
  const practice = await openApp(`${pages}ReportOrderList?current=7`, 'transferPoint')
  await says('暂无数据')
  await expect.element(button('报备申请')).toBeDisabled()
  // That no request was sent means something only once the page has settled, so the empty text and
  // the disabled button are awaited first.
  expect(practice.sent(list)).toEqual([])
  await page.getByRole('tab', { name: '绿循谷城平台' }).click()
  await says(numberOf(practice, orders.reported))
})

test('a typed vehicle outlasts a refusal, a lost request and a reload, and a lost answer is looked up', async () => {
  const practice = await openOrder(orders.notArrived)
  await plate().fill('冀A00002')
  practice.refuse(edit, '车辆未备案')
  await tap('提交')
  await says('车辆未备案')
  // This request never reaches the records, but the page cannot know that: it calls the result
  // unknown, and keeps the plate for another try.
  practice.lose(edit)
  await tap('提交')
  await says('网络异常，提交结果未知')
  expect(platesOf(practice, orders.notArrived)).toEqual([])

  await reloadApp()
  await expect.element(plate()).toHaveValue('冀A00002')
  // Now the change is saved and just its answer is lost. The page can still report success,
  // because it reads the order again and finds its plate there.
  practice.loseAnswer(edit)
  await tap('提交')
  await says('提交成功')
  expect(platesOf(practice, orders.notArrived)).toEqual(['冀A00002'])
})

test('a typed vehicle goes out behind those that a colleague has saved meanwhile', async () => {
  const practice = await openOrder(orders.notArrived)
  await plate().fill('冀A00002')
  // The colleague's vehicle goes straight into the record after the page has read the order, so
  // the page holds an outdated copy.
  orderOf(practice.world, orders.notArrived)!.entries[0].bbSupplierDriverInfoJson = [{ driverCarLicense: '冀A00003' }]
  await tap('提交')
  await says('记录已有变化，请核对')
  await says('冀A00003')
  await expect.element(plate()).toHaveValue('冀A00002')
  // The first tap merely discovers the difference. Nothing is sent until the user has seen the
  // colleague's plate and submits again, and then the typed plate goes behind it.
  expect(practice.sent(edit)).toEqual([])
  await tap('提交')
  await says('提交成功')
  expect(platesOf(practice, orders.notArrived)).toEqual(['冀A00003', '冀A00002'])
})

test('a vehicle corrected after a try without an answer takes the place of the first', async () => {
  const practice = await openOrder(orders.notArrived)
  await plate().fill('冀A00002')
  // The answer to the lookup is lost as well, so the page cannot find out that its first plate was
  // saved.
  practice.loseAnswer(edit, 'battery reportOrderService/queryReportOrderDetailNew')
  await tap('提交')
  await says('网络异常，提交结果未知')
  expect(platesOf(practice, orders.notArrived)).toEqual(['冀A00002'])
  practice.restore()
  await plate().fill('冀A00003')
  await tap('提交')
  await says('记录已有变化，请核对')
  await expect.element(plate()).toHaveValue('冀A00003')
  await tap('提交')
  await says('提交成功')
  // The plate found in the record is the one that this page sent without getting an answer. It is
  // therefore replaced; treated as a colleague's, it would stay and leave the order with two
  // vehicles.
  expect(platesOf(practice, orders.notArrived)).toEqual(['冀A00003'])
})

test('a vehicle that was refused and given up stays where a colleague saves it', async () => {
  const practice = await openOrder(orders.notArrived)
  await plate().fill('冀A00002')
  practice.refuse(edit, '车辆未备案')
  await tap('提交')
  await says('车辆未备案')
  practice.restore()
  await plate().fill('冀A00003')
  // This is the plate of the refused try, now saved by somebody else. The refusal settled that the
  // page's own try had failed, so the plate counts as the colleague's and both vehicles stay.
  orderOf(practice.world, orders.notArrived)!.entries[0].bbSupplierDriverInfoJson = [{ driverCarLicense: '冀A00002' }]
  await tap('提交')
  await says('记录已有变化，请核对')
  await tap('提交')
  await says('提交成功')
  expect(platesOf(practice, orders.notArrived)).toEqual(['冀A00002', '冀A00003'])
})

test('an order that was cancelled meanwhile is not changed', async () => {
  const practice = await openOrder(orders.notArrived)
  await plate().fill('冀A00002')
  orderOf(practice.world, orders.notArrived)!.head.bbStatus = 4
  await tap('提交')
  await says('记录已有变化，请核对')
  await says('已取消')
  await lacks('提交')
  expect(practice.sent(edit)).toEqual([])
})

test('refused platforms do not hide the orders, which a reload lists under the same filters', async () => {
  const practice = startPractice()
  // The refusal is set before the app opens, since the platforms are read on the way in. The
  // reportId in the address lets the orders be read without them.
  practice.refuse('battery BaseRecordInfoService/queryCanuseReportPlatformByWd', '平台维护中')
  await openApp(`${pages}ReportOrderList?reportId=${platforms.main}`, 'transferPoint', practice)
  await says('报备平台读取失败：平台维护中')
  await says(numberOf(practice, orders.reported))
  await tap('筛选')
  await tap('已取消')
  await tap('确定')
  await expect.poll(() => rows().elements()).toHaveLength(1)
  practice.restore()
  await reloadApp()
  await expect.poll(() => rows().elements()).toHaveLength(1)
  // The chosen state has outlasted the reload, although the address names just the platform.
  expect(practice.sent(list).at(-1)).toMatchObject({ reportId: platforms.main, bbStatus: '4' })
})

test.each([
  ['a cancelled order', orders.cancelled, 'transferPoint', ''],
  ['a factory employee', orders.partlyArrived, 'factory', '&type=HSGC-YG'],
  ['an order that is not filled in yet', orders.negotiatedEmpty, 'manager', ''],
])('no controls for %s', async (_case, bbId, account, more) => {
  const practice = await openOrder(bbId, account, more)
  // The order's number is awaited first. Before the order is loaded the controls would be missing
  // anyway, and the checks below would prove nothing.
  await says(numberOf(practice, bbId))
  for (const name of ['+录入', '删除', '提交']) await lacks(name)
  await expect.element(plate()).not.toBeInTheDocument()
})

test('of a negotiated order only the first entry is sent, without its settled figures', async () => {
  const practice = await openOrder(orders.negotiatedFilled, 'manager')
  await tap('提交')
  await says('提交成功')
  const entries = JSON.parse(practice.sent(edit)[0].supplierInfoJson)
  expect(entries).toHaveLength(1)
  expect(entries[0].bbSupplierGoodsInfoJson).toEqual([
    { bbgIsCar: '1', bbgPrice: 9350, bbgWeight: '30', bbgType: '汽车电池80AH以上' },
  ])
  // The record keeps both entries although one was sent, so leaving out the second does not delete
  // it.
  expect(orderOf(practice.world, orders.negotiatedFilled)!.entries).toHaveLength(2)
})

test('the payee unfolds, and a delivery shows its figures and opens', async () => {
  const practice = startPractice()
  const [weighed, unweighed] = practice.world.reports.deliveries[0].goods
  // A rate of 0 is a real measurement and is shown, whereas -1 stands for no rate and hides the
  // line.
  weighed.waterPercentage = 0
  unweighed.waterPercentage = -1
  await openApp(`${pages}ReportOrder?bbId=${orders.done}`, 'transferPoint', practice)
  await says('除水率：0%')
  await expect.element(page.getByText('-1', { exact: false }).filter({ hasText: '除水率' })).not.toBeInTheDocument()
  await expect.element(page.getByText('电池称重(吨)：0')).not.toBeInTheDocument()

  await expect.element(page.getByText('开户行')).not.toBeInTheDocument()
  await page.getByRole('button', { name: '结算单位' }).click()
  await says('中国建设银行石家庄裕华支行')

  await page.getByRole('button', { name: '流转单号' }).click()
  await isOn(pages + 'transferDetail')
  await says('8980.58')
  await says('周文涛')
})
