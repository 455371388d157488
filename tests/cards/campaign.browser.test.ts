import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { startPractice } from '../../practice'
import { userByAccount } from '../../practice/users'
import { button, openApp, says, tap } from '../app'

const campaign = '/zbk/pages/activity/index'
const enrolment = 'battery appUserService/cyHNact'
const figures = 'battery zbkController/queryZDSzbkData'
const shopId = '100201'
/** What the last card of figures promises in all. */
const reward = () => page.getByRole('definition').last()

test('a shop enrols once, whatever the network does', async () => {
  const practice = await openApp(campaign, 'shop')
  await expect.element(reward()).toHaveTextContent('240')

  practice.refuse(enrolment, '报名名额已满')
  await tap('我要参加')
  await says('报名名额已满')
  practice.lose(enrolment)
  await tap('我要参加')
  await says('网络异常，提交结果未知')
  expect(practice.world.cashCampaign.has(shopId)).toBe(false)

  practice.loseAnswer(enrolment)
  await tap('我要参加')
  await says('报名成功')
  await expect.element(button('我要参加')).not.toBeInTheDocument()
  expect(practice.sent(enrolment)).toEqual(Array(3).fill({ userId: shopId }))
})

test('refused figures are told, and can be asked for again', async () => {
  const practice = startPractice()
  practice.refuse(figures, '统计中，请稍后')
  await openApp(campaign, 'shop', practice)
  await says('活动数据读取失败：统计中，请稍后')
  practice.restore()
  await tap('重试')
  await expect.element(reward()).toHaveTextContent('240')
})

test('a provider without a campaign record sees its counts, and no amounts', async () => {
  const practice = startPractice()
  userByAccount(practice.world, 'provider')!.reply!.cyActMap = undefined
  await openApp(campaign, 'provider', practice)
  await expect.element(reward()).toHaveTextContent(/^\(未报名\)$/)
  await expect.element(page.getByRole('definition').nth(6)).toHaveTextContent(/^\d+$/)
  await tap('查看规则')
  await says('1、活动时间：-')
  await page.getByRole('dialog').click()
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument()
})
