import { expect, onTestFinished, test } from 'vitest'
import { page } from 'vitest/browser'
import { startPractice } from '../../practice'
import { button, chooseFiles, isOn, openApp, openLink, photo, reloadApp, says, take, tap } from '../app'

const service = 'sfa vlmVisit'
const signIn = `${service}/visitSignIn`
const store = `${service}/addDKHVisit`
const signOut = `${service}/visitSignOut`

const openForm = async (text = '大客户拜访') => {
  const practice = startPractice()
  onTestFinished(chooseFiles(await photo()))
  const links = practice.areas.flatMap(area => area.links)
  await openLink(
    links.find(link => link.text === text)!,
    practice,
  )
  return practice
}
const field = (label: string | RegExp) => page.getByLabelText(label)
const chip = (name: string) => page.getByRole('button', { name, exact: true })
const isChosen = (name: string, chosen: boolean) =>
  expect.element(chip(name).first()).toHaveAttribute('aria-pressed', String(chosen))

test('a key customer is visited once, whatever gets lost on the way', async () => {
  const practice = await openForm()
  await tap('保存')
  await says('请先进行签到!')
  await button('请先进行签到！').first().click()
  await says('请先进行签到！')

  practice.loseAnswer(signIn)
  await tap('到店签到')
  await expect.element(page.getByRole('time')).toHaveTextContent(/^\d{4}-/)
  practice.restore()
  expect(practice.sent(signIn)).toHaveLength(1)
  expect(practice.sent(signIn)[0]).toMatchObject({ visitedUserId: '100214', visitType: '5' })

  await take('门头照片')
  await field('门店月均销量（只）').fill('0')
  const share = field('启停电池销量占比（%）')
  await share.fill('101')
  await says('只能输入0~100的数字')
  await expect.element(share).toHaveValue('')
  await share.fill('100')
  // A cheap phone drops the app while its camera is open.
  await reloadApp()
  await expect.element(share).toHaveValue('100')
  await chip('其他').first().click()
  await field(/^主要销售品牌.*补充$/).fill('骆驼,理士')
  for (const reason of ['门店要求主推', '利润更高', '厂家有奖励']) await chip(reason).click()
  await isChosen('厂家有奖励', false)

  practice.refuse(store, '记录有误')
  await tap('保存')
  await says('记录有误')
  practice.lose(store)
  await tap('保存')
  await says('网络异常，提交结果未知')
  practice.restore()
  await tap('保存')
  await says('保存成功')
  expect(practice.sent(store).at(-1)).toMatchObject({
    visitId: practice.world.fieldVisits[0].visitId,
    s1: '0',
    s2: '100',
    s3: '其他,骆驼,理士',
    s5: '利润更高,门店要求主推',
    s61: '',
    s15: expect.stringMatching(/^\d+$/),
  })

  await tap('离店签退')
  await says('拜访小结不能为空')
  await field(/拜访小结$/).fill('愿意试卖')
  practice.refuse(signOut, '系统繁忙')
  await tap('离店签退')
  await says('签退失败')
  practice.loseAnswer(signOut)
  await tap('离店签退')
  await says('签退成功')
  expect(practice.world.fieldVisits[0]).toMatchObject({ visitStatus: 2, visitSignOutType: '2', s14: '愿意试卖' })
})

test('an open visit comes back from the list with what was stored, and the list shows its end', async () => {
  const practice = startPractice()
  await openApp('/customerVisit/pages/list', 'provider', practice)
  await page.getByText('江夏区宏图电池批发部').click()
  await isOn('/customerVisit/pages/FWS/bigCustomer')
  await expect.element(field('门店月均销量（只）')).toHaveValue('120')
  await expect.element(field(/^主要销售品牌.*补充$/)).toHaveValue('骆驼')
  await isChosen('利润更高', true)
  await isChosen('风帆', false)

  await field(/拜访小结$/).fill('下周再来')
  await tap('离店签退')
  await isOn('/customerVisit/pages/list')
  expect(practice.sent(signOut)).toHaveLength(1)
  await page.getByText('江夏区宏图电池批发部').click()
  await isOn('/customerVisit/pages/FWS/bigCustomerDetail')
  await says('下周再来')
})
