import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { goBack, topPage } from '@/app/stack'
import { choose, isOn, openApp, reloadApp, says, tap } from '../app'

const [first, second] = ['/sfa/pages/youdian/yd', '/partner/pages/youdian/yd']
const secondList = 'battery ydSecAppController/getList'
const chief = 'battery ydUserService/querySZ'
const tab = (name: string) => page.getByRole('tab', { name }).click()

test('a provider narrows its list and opens each record on its form', async () => {
  const practice = await openApp('/pages/zdsList/index', 'provider')
  await page.getByText('二代优店').click()
  await page.getByText('优店备档验收').click()
  await says('竹叶山Karsto优店（2代）')

  await page.getByPlaceholder('名称/联系人/地区进行查询').fill('江岸')
  await choose('审核状态', '待优店验收确认')
  await says('岱家山Karsto优店（2代）')
  await expect.element(page.getByText('竹叶山Karsto优店（2代）')).not.toBeInTheDocument()
  expect(practice.sent(secondList).at(-1)).toEqual({
    page: '1',
    limit: '10',
    keyInfo: '江岸',
    ydType: '',
    ydjz: '',
    ydStatus: '16',
    userId: '100101',
  })
  await reloadApp()
  await expect.element(page.getByPlaceholder('名称/联系人/地区进行查询')).toHaveValue('江岸')
  await page.getByText('岱家山Karsto优店（2代）').click()
  await isOn(`${second}/ys`)
  expect(topPage()?.query).toEqual({ status: '16', id: '972016' })

  goBack()
  await choose('待优店验收确认', '验收审核通过')
  await choose('优店进展', '建店验收')
  await page.getByText('后湖Karsto优店').click()
  await isOn(`${second}/jd`)
  expect(practice.sent(secondList)).toContainEqual(
    expect.objectContaining({ ydStatus: '11', ydjz: '(7,8,9,10,11,16,17,18,19)' }),
  )

  goBack()
  await tap('建店验收申请')
  await page.getByText('岱家山Karsto优店（2代）').click()
  await isOn(`${second}/ys`)
  expect(topPage()?.query).toEqual({ status: '6', id: '972006' })
})

test('a province chief sees what waits for it, also after a reload', async () => {
  const practice = await openApp(`${second}/yd-list-ywjl`, 'chief')
  await says('待省总备档审核')
  await tab('待验收审核')
  await says('待省总验收审核')
  await reloadApp()
  await says('待省总验收审核')
  await tab('全部')
  await says('业务经理备档审核不通过')
  expect(practice.sent(secondList).map(({ ydStatus }) => ydStatus)).toEqual(['4', '9', '9', ''])
})

test('whether a manager heads a province is known before the list is asked for', async () => {
  const practice = await openApp(`${first}/yd-admin`, 'manager')
  practice.lose(chief)
  await page.getByText('优店备档验收').click()
  await says('网络异常')
  expect(practice.sent('battery ydUserService/queryYdList')).toEqual([])

  practice.refuse(chief, '系统繁忙')
  await tap('重试')
  await says('待业务经理备档审核')
  expect(practice.sent('battery ydUserService/queryYdList')).toEqual([
    expect.objectContaining({ ydStatus: '3', ywjlId: expect.any(String) }),
  ])
})
