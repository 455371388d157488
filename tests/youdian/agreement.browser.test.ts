import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { startPractice } from '../../practice'
import { correctAfterLostAnswer, isOn, openApp, says, tap } from '../app'

const home = '/home/pages/newHome'
const agreement = '/sfa/pages/myCenter/rzd-agreement'
const save = 'battery appUserService/saveVlmUserWarrantyAuth'
const notice = '认证店协议需求提醒'
const another = '当前没有待签的认证店协议，仍要签约150只吗？'
const count = () => page.getByPlaceholder('请输入')

test('a shop signs with its provider from the notice on its home', async () => {
  const opened = openApp(home, 'shop')
  localStorage.setItem('guideFlagMenu', 'true')
  const practice = await opened
  await says(notice)
  await tap('去签约')
  await isOn(agreement)
  await says('武汉骏途蓄电池服务有限公司')
  for (const [typed, problem] of [
    ['', '请填写年签约量'],
    ['0', '请填写年签约量'],
    ['-200', '请填写年签约量'],
    ['119', '签约量不可小于120'],
  ] as const) {
    await count().fill(typed)
    await tap('确定签约')
    await says(problem)
  }
  await count().fill('120')
  practice.refuse(save, '协议已过期')
  await tap('确定签约')
  await says('协议已过期')
  practice.lose(save)
  await tap('确定签约')
  await says('网络异常，提交结果未知')
  practice.loseAnswer(save)
  const before = practice.sent(save).length
  await tap('确定签约')
  await says('提交成功')
  await isOn(home)
  expect(practice.sent(save).slice(before)).toEqual([
    { operationUserId: '100201', userId: '100201', pUserId: '100101', yearSignCount: '120' },
  ])
  await expect.element(page.getByText(notice)).not.toBeInTheDocument()
})

test('an agreement with a former number is no sign that the present one arrived', async () => {
  const practice = await openApp(agreement, 'shop')
  await count().fill('120')
  const submit = () => tap('确定签约')
  await correctAfterLostAnswer(practice, [save, 'battery appUserService/chooseUser'], submit, () => count().fill('150'))
  await says('记录已有变化，请核对')
  await says('已签约量（只）')
  await says('120')
  expect(practice.sent(save)).toHaveLength(1)
  await tap('确定签约')
  await says(another)
  await tap('确定')
  await says('提交成功')
  expect(practice.sent(save)[1]).toMatchObject({ yearSignCount: '150' })
})

test('an agreement that a colleague has signed is not signed over unseen', async () => {
  const practice = await openApp(agreement, 'shop')
  await count().fill('150')
  practice.world.unsignedShops.clear()
  await tap('确定签约')
  await says('记录已有变化，请核对')
  await tap('确定签约')
  await says(another)
  await tap('取消')
  expect(practice.sent(save)).toEqual([])
})

test('without a provider there is nobody to sign with', async () => {
  const practice = startPractice()
  practice.world.users.get('100201')!.record.userPid = 0
  await openApp(agreement, 'shop', practice)
  await count().fill('200')
  await tap('确定签约')
  await says('未查询到上级服务商')
  expect(practice.sent(save)).toEqual([])
})
