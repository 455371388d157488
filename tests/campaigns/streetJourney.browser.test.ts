import { expect, onTestFinished, test } from 'vitest'
import { page } from 'vitest/browser'
import { goBack } from '@/app/stack'
import { startPractice } from '../../practice'
import { sampleStreets } from '../../practice/campaigns/streets'
import { filmBytes } from '../../practice/instalments/film'
import { choosePopUps } from '../../practice/network/popUps'
import { userByAccount } from '../../practice/users'
import { button, choose, chooseFiles, isOn, openApp, says, tap } from '../app'

const home = '/home/pages/newHome'
const pages = '/activity/shalong'
const street = '常青路汽配一条街'
const shop = '江岸区宏顺汽车维修店'

/** The guide of the first visit and the pop-ups are read already. */
async function openHome(account: string, practice: ReturnType<typeof startPractice>) {
  choosePopUps(practice.world, userByAccount(practice.world, account)!, { first: 'none', second: 'none' })
  const opened = openApp(home, account, practice)
  localStorage.setItem('guideFlagMenu', 'true')
  await opened
}

async function toStreets(practice: ReturnType<typeof startPractice>) {
  await openHome('provider', practice)
  await tap('终端商')
  await page.getByText('品牌一条街').click()
  await isOn(`${pages}/selectStreet`)
}

test('a street goes all its steps, on a network that loses each of them once and then each answer', async () => {
  onTestFinished(chooseFiles(new File([filmBytes()], 'street.mp4', { type: 'video/mp4' })))
  const practice = startPractice()
  /** Makes a change for good at the second try; gives how often it went out. */
  async function make(name: string, text: string, asks = true) {
    const endpoint = `battery streetDataService/${name}`
    const send = async () => {
      await tap(text)
      if (asks) await tap('确定')
    }
    practice.lose(endpoint)
    await send()
    await says(/^网络异常/)
    practice.loseAnswer(endpoint)
    await send()
    await expect.element(button(text)).not.toBeInTheDocument()
    practice.restore(endpoint)
    expect(practice.sent(endpoint)).toHaveLength(2)
  }

  await toStreets(practice)
  await page.getByText(street).click()
  await tap('电子协议签署')
  await make('myQY', '确认签署')
  await says('共7家，已激活7家')
  await expect.element(button('沙龙活动申请')).not.toBeInTheDocument()

  await tap('设置目标终端')
  await page.getByText(shop).click()
  await choose('设置终端类型', '黄金门店')
  await make('szMBZD', '确认', false)
  await expect.element(page.getByText(shop)).not.toBeInTheDocument()
  goBack()
  await says('共8家，已激活8家')

  await tap('沙龙活动申请')
  for (const row of ['活动申请日期', '省市区']) {
    await page.getByRole('button', { name: row }).click()
    await page.getByRole('dialog').getByRole('button', { name: '确定', exact: true }).click()
  }
  await page.getByPlaceholder('请输入详细地址').fill('常青路 90 号二楼会议室')
  await make('wcSl', '提交活动申请')

  await tap('去签约')
  await tap('发起协议签署')
  await make('zdsFqqy', '确认发起协议签署')
  await says('待终端商签署')
  await tap('完成目标终端签约')
  await says('已签署7家，至少需要8家目标终端签署协议')

  await openHome('shop', practice)
  await page.getByRole('listitem').filter({ hasText: '品牌一条街协议签署提醒' }).getByRole('button').click()
  await make('zdsQY', '确认签约')
  await isOn(home)
  await expect.element(page.getByText('品牌一条街协议签署提醒')).not.toBeInTheDocument()

  await toStreets(practice)
  await page.getByText(street).click()
  await tap('去签约')
  practice.requests.length = 0
  await make('wcZSQS', '完成目标终端签约', false)
  await tap('视频上传')
  await page.getByRole('button', { name: '上传视频' }).first().click()
  await says('上传成功')
  await make('wcSpsc', '确认上传视频', false)
  await says('签约街道：')
  goBack()
  await says('已完成')

  await openHome('manager', practice)
  await page.getByText('品牌一条街').click()
  await page.getByText(street).click()
  await page.getByText('活动视频').click()
  await isOn(`${pages}/step4-1`)
  await expect.element(button('确认上传视频')).not.toBeInTheDocument()
  expect(practice.world.streets.find(({ id }) => id === sampleStreets.toSign)).toMatchObject({
    status: 5,
    salon: { address: '常青路 90 号二楼会议室' },
  })
})
