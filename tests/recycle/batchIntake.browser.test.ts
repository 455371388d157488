import { afterEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { goBack, openPage } from '@/app/stack'
import { collectorTab } from '@/common/session/parties'
import { types } from '../../practice/oldBatteries/catalogue'
import { channelRow, sampleChannel } from '../../practice/oldBatteries/channels'
import { usableTonnes } from '../../practice/oldBatteries/stock'
import { companies } from '../../practice/oldBatteries/units'
import type { Practice } from '../../practice/practice'
import { choose, isOn, openApp, reloadApp, says, tap } from '../app'

const intake = 'battery outOrderAppController/recycleAddOutOrderBatch'
const pages = '/recycle/pages/batchRecovery'
const form = `${pages}/recycleBatch`

const chosen = { addOutOrderBatch: channelRow(sampleChannel), picknew: true }

const line = (number: number) => page.getByRole('region', { name: `第${number}条` })
const stock = ({ world }: Practice) => usableTonnes(world, companies.provider, types.eBike).toNumber()

async function addLine(type: string, mode: string, tonnes: string, yuan: string) {
  await tap('+录入废旧电池')
  await choose('电池类型', type)
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument()
  await choose('选择计价方式', mode)
  await line(1).getByLabelText('电池重量(吨)').fill(tonnes)
  await line(1).getByLabelText('电池价格(元)').fill(yuan)
}

async function submit() {
  await tap('提交')
  await tap('确定')
}
const asks = (text: string | RegExp) => expect.element(page.getByRole('alertdialog')).toHaveTextContent(text)

afterEach(() => void vi.useRealTimers())

test('a centre files a channel, takes a batch in and sees the totals', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'], shouldAdvanceTime: true })
  const practice = await openApp(collectorTab, 'centre')
  await tap('批量回收旧电')
  await isOn(`${pages}/chooseRecyclers`)
  await tap('新增回收单位')
  const entries = { 单位名称: '东城旧货行', 联系人: '钱东', 联系电话: '138 0000 0099', 详细地址: '东四北大街 9 号' }
  for (const [label, text] of Object.entries(entries)) await page.getByPlaceholder(`请输入${label}`).fill(text)
  await page.getByRole('button', { name: '所在地区' }).click()
  await expect.element(page.getByRole('dialog').getByText('武汉市')).toBeVisible()
  await page.getByRole('dialog').getByRole('button', { name: '确定' }).click()
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument()
  await tap('确定')
  await says('保存成功')
  await vi.advanceTimersByTimeAsync(2000)
  await expect.element(page.getByText('钱东 13800000099')).toBeVisible()
  await page.getByText('东城旧货行').click()
  await isOn(form)
  await tap('提交')
  await says('请先录入废旧电池信息')

  await addLine(types.eBike, '按安时', '0.1', '80.1')
  await addLine(types.ups, '按重量', '9', '9')
  await addLine(types.above80, '按重量', '0.2', '')
  await tap('提交')
  await says('第3条数据中未填写安时数')
  await line(3).getByLabelText('电池安时').fill('20')
  await tap('提交')
  await says('第1条数据中未填写价格')
  await line(1).getByLabelText('电池价格(元)').fill('1670')
  await line(2).getByRole('button', { name: '删除' }).click()
  await tap('确定')
  await says('共0.30吨，共￥1750.10')
  await expect.element(line(1)).toHaveTextContent('= 200千克')

  await tap('提交')
  await asks(/旧电共300千克（0.3吨）.*合计￥1750.10.*确认提交？/)
  await tap('确定')
  await isOn(`${pages}/submitSuccess`)
  await says('0.30吨')
  await says('￥1750.10')
  expect(stock(practice)).toBe(0.9)
  expect(practice.sent(intake)).toEqual([
    {
      saleRecordType: '2',
      saleRecordId: '980002',
      goodsInfo: JSON.stringify([
        {
          goodsCount: '',
          payTypeCount: 0,
          goodsType: types.above80,
          payType: 'ZL',
          goodsWeigth: '0.2',
          goodsPayPrice: '1670',
        },
        {
          goodsCount: '',
          payTypeCount: 20,
          goodsType: types.eBike,
          payType: 'AH',
          goodsWeigth: '0.1',
          goodsPayPrice: '80.1',
        },
      ]),
    },
  ])
  await tap('返回首页')
  await isOn(collectorTab)
})

test('the party of another form is no channel; choosing one keeps the lines', async () => {
  const practice = await openApp(form, 'centre', undefined, { addOutOrderBatch: channelRow(sampleChannel) })
  await addLine(types.eBike, '按重量', '1', '9000')
  await tap('提交')
  await expect.poll(() => page.getByText('请选择回收渠道').elements()).toHaveLength(2)
  await tap('请选择回收渠道')
  await reloadApp()
  await page.getByText('硚口区利民废旧电池回收网点').click()
  await isOn(form)
  await submit()
  await says('￥9000.00')
  expect(practice.sent(intake)).toMatchObject([{ saleRecordType: '1', saleRecordId: companies.outlet }])
})

test('a reply with empty totals shows those that were entered', async () => {
  const practice = await openApp(form, 'centre', undefined, chosen)
  practice.override(intake, () => ({ status: 200, data: { totalWeigth: '', totalPrice: '' } }))
  await addLine(types.eBike, '按重量', '1.5', '9000')
  await submit()
  await isOn(`${pages}/submitSuccess`)
  await says('1.50吨')
  await says('￥9000.00')
})

test('a refusal, a reload and a lost answer leave the lines, and nothing goes out twice by itself', async () => {
  const practice = await openApp(form, 'centre', undefined, chosen)
  await addLine(types.eBike, '按重量', '1', '9000')
  practice.refuse(intake, '系统维护中')
  await submit()
  await says('系统维护中')
  practice.lose(intake)
  await submit()
  await says('网络异常，请先查看订单是否已生成')
  expect(stock(practice)).toBe(0.8)

  await reloadApp()
  await says(sampleChannel.dgName)
  practice.loseAnswer(intake)
  await tap('提交')
  await asks('上次提交的结果未知，再次提交可能重复或被其覆盖，仍要提交吗？')
  await tap('确定')
  await expect.poll(() => stock(practice)).toBe(1.8)
  // Whoever looks is not warned again, once the backend can't be at work on it any more.
  vi.setSystemTime(Date.now() + 60_000)
  await tap('查看出入库明细')
  await isOn('/recycle/pages/oldBatLibraryNew/warehousingRecord')
  await reloadApp()
  await goBack()
  await says('共1.00吨，共￥9000.00')
  expect(practice.sent(intake)).toHaveLength(3)
  await tap('取消')
  await says('返回后录入内容将丢失')
  await tap('确定')
  await isOn(collectorTab)
  openPage(form)
  await says('请选择回收渠道')
  await expect.element(page.getByRole('alert')).not.toBeInTheDocument()
})
