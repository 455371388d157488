import { beforeEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { startPractice } from '../../practice'
import { ok, type PracticeRequest } from '../../practice/practice'
import { userByAccount } from '../../practice/users'
import { goBack, topPage } from '@/app/stack'
import { buyingShopId } from '@/common/trade/purchase'
import { updateSessionUser } from '@/common/session/current'
import { button, isOn, openApp, says, tap } from '../app'

const summary = 'battery userService/queryZcktFFHJ'
const codes = 'battery userService/queryZDSkjlBarcode'
const pages = '/activity/parkingAirConditioner'

test('a shop binds its WeChat account first, then orders for itself', async () => {
  const practice = startPractice()
  practice.override(summary, () =>
    ok({ kjl: 9, yjl: '3', djl: 0, startTime: '2024-05-01 00:00:00', endTime: '2024-08-31 23:59:59' }),
  )
  await openApp('/home/pages/newHome', 'shop', practice, { zdsuserRecordId: '300999' })
  await tap('我知道了')
  await page.getByRole('button', { name: '驻车空调活动' }).click()
  await tap('取消')
  await says('45')
  await says('活动时间：2024/05/01-2024/08/31')
  await tap('立即参与')
  await tap('快去绑定')
  await isOn('/sfa/pages/myCenter/myCenter')
  updateSessionUser({ wxOpenId: 'openid-c1' })
  goBack()
  await isOn(`${pages}/indexZDS`)
  await tap('取消')
  await tap('立即参与')
  await isOn('/sfa/pages/placeOrder/placeOrder')
  expect(buyingShopId.get()).toBe('')
  expect(practice.sent(summary)).toEqual([{ zdsId: '300201' }])
})

test('a provider with a bound account goes on to the shops that it can order for', async () => {
  const practice = startPractice()
  const provider = userByAccount(practice.world, 'provider')!
  provider.user = { ...provider.user, wxOpenId: 'openid-p1' }
  practice.override(summary, () => ok({ kjl: 9, yjl: 3, djl: 0, startTime: '', endTime: '' }))
  await openApp(`${pages}/indexFWS`, 'provider', practice)
  await says('15')
  await says('活动时间：')
  await expect.element(button('快去绑定')).not.toBeInTheDocument()
  await expect.element(button('查看可享受奖励电池条码')).not.toBeInTheDocument()
  await tap('立即参与')
  await isOn('/pages/zdsList/zdsList')
  expect(topPage()?.query).toEqual({ zckt: '1', dkxd: '1' })
  expect(practice.sent(summary)).toEqual([{ fwsId: '300101' }])
})

const tab = (name: string) => page.getByRole('tab', { name })
const search = page.getByPlaceholder('请输入关键词')

beforeEach(() => {
  vi.spyOn(navigator.mediaDevices, 'getUserMedia').mockRejectedValue(new DOMException('', 'NotAllowedError'))
  return () => vi.restoreAllMocks()
})

/** Without a camera the scanner takes the text by hand. */
async function scan(text: string) {
  await tap('扫码')
  await page.getByPlaceholder('请输入编码').fill(text)
  await tap('确定')
}

test('tab and code stay with the batteries shown when others do not come, and nobody types a code twice', async () => {
  const practice = startPractice()
  const answer = ({ fields: { barcode, type } }: PracticeRequest) =>
    ok(
      [
        { barcode: 'A1', goods_name: 'N200', zds_lq: '2', zds_lq_time: '2024-06-03 10:00:00' },
        { barcode: 'A2', goods_name: 'N220', zds_lq: 1, zds_lq_time: '' },
        { barcode: 'AB12 34', goods_name: null, zds_lq: '', zds_lq_time: null },
      ].filter((row, at) => type === String(at + 1) && row.barcode.includes(barcode)),
    )
  practice.override(codes, answer)
  await openApp(`${pages}/detail`, 'shop', practice)
  await says('A1')
  await says('2024-06-03')

  practice.refuse(codes, '统计中')
  await tab('奖励异常').click()
  await says('统计中')
  await expect.element(tab('已奖励')).toHaveAttribute('aria-selected', 'true')
  await says('A1')

  practice.lose(codes)
  await search.fill('B7')
  await tap('搜索')
  await says('网络异常')
  await says('A1')
  await expect.element(search).toHaveValue('')

  practice.override(codes, answer)
  await tap('网络异常，点此重试')
  await says('暂无数据~')
  await expect.element(search).toHaveValue('B7')
  await search.fill('')
  await tab('未生成质保卡').click()
  await says('AB12 34')
  await scan('https://example.com/AB12')
  await says('请扫描正确的条码')
  await expect.element(search).toHaveValue('')
  await new Promise(done => setTimeout(done, 1000))
  await scan('http://label.example.com/b?s=AB12%2034&t=1')
  await expect.element(search).toHaveValue('AB12 34')
  await tab('奖励异常').click()
  await says('暂无数据~')
  expect(practice.sent(codes).map(({ barcode, type }) => [barcode, type])).toEqual([
    ['', '1'],
    ['', '2'],
    ['B7', '1'],
    ['B7', '1'],
    ['', '3'],
    ['AB12 34', '3'],
    ['AB12 34', '2'],
  ])
})
