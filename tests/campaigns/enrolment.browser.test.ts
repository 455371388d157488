/*
 * Plays the enrolment of a shop for the campaigns, from the campaign page over the form and back,
 * along with the photos that are needed for it. The tests change answers or records of the
 * practice backend while a page is open, and then check that a tap or a return works with the new
 * state and not with the one on show.
 */
import { expect, onTestFinished, test, vi } from 'vitest'
import { startPractice } from '../../practice'
import { ok } from '../../practice/practice'
import { userByAccount } from '../../practice/users'
import { goBack, topPage } from '@/app/stack'
import { button, isOn, openApp, says, tap } from '../app'

const home = '/activity/ZAV/index'
const form = '/activity/ZAV/sign'
const list = 'battery userService/queryZavActList'
const enrolment = 'battery userService/addActAudit'
const remark = '门头照片看不清店招，请重新拍摄后再提交'

test.each(['answered', 'answer lost', 'request lost', 'refused'] as const)(
  'a refused shop enrols again: %s',
  async weather => {
    const practice = await openApp(home, 'shop')
    await tap('审核不通过')
    await isOn(form)
    await says(remark)
    // The enrolment is entered although no answer comes. The page has to find this out itself, as
    // the test does not submit again in this case.
    if (weather === 'answer lost') practice.loseAnswer(enrolment)
    if (weather === 'request lost') practice.lose(enrolment)
    if (weather === 'refused') practice.refuse(enrolment, '请先完善资料')
    await tap('提交报名信息')
    if (weather === 'request lost' || weather === 'refused') {
      await says(weather === 'refused' ? '请先完善资料' : /^网络异常/)
      // After a failure the form must stay open, since the second attempt is made from it.
      expect(topPage()?.path).toBe(form.slice(1))
      practice.restore(enrolment)
      await tap('提交报名信息')
    }
    await says('报名成功')
    await isOn(home)
    await tap('报名审核中')
    await says('报名审核中，请耐心等待')
  },
)

test('the form tells nothing of a former refusal, and wants a photo of the shop', async () => {
  // The first of March lies inside the time of the campaign. Without a fixed date the button for
  // enrolling would depend on the day of the test run.
  vi.useFakeTimers({ now: new Date(2024, 2, 1), toFake: ['Date'] })
  onTestFinished(() => void vi.useRealTimers())
  const practice = startPractice()
  practice.override(list, () => ok([]))
  userByAccount(practice.world, 'shop')!.record.userDoorImgId = ''
  // The former remark is passed along when the app opens, and the form must still not show it.
  await openApp(home, 'shop', practice, { AGMremark: remark })
  await tap('我要报名参加')
  await isOn(form)
  await says('门头照片')
  expect(document.body.textContent).not.toContain(remark)
  await tap('提交报名信息')
  await says('门头照片不能为空,请前往修改报名信息')
  expect(practice.sent(enrolment)).toEqual([])
  await tap('修改报名信息')
  await isOn('/pages/login/regtext')
})

test('whoever has been enrolled in the meantime gets no form, and a provider none at all', async () => {
  const practice = await openApp(home, 'shop')
  await expect.element(button('审核不通过')).toBeVisible()
  // The open page still shows the refusal, while the list now says approved. The tap reads the
  // list again and leads to the coins, not to the form.
  practice.override(list, () => ok([{ audit_status: '1', ky: '7', jl: 9, yy: null }]))
  await tap('审核不通过')
  await says('我的Karsto币')
  await tap('去兑换礼品')
  await isOn('/jsIndex/pages/pointReward')
  expect(topPage()?.query).toEqual({ ky: '7' })

  const other = startPractice()
  // A refused enrolment gives the provider the same button as a shop, so it is the tap that turns
  // the provider away.
  other.override(list, () => ok([{ audit_status: 2 }]))
  await openApp(home, 'provider', other)
  await tap('审核不通过')
  await says('该活动仅针对终端商')
  expect(topPage()?.path).toBe(home.slice(1))
})

test('a shop uploads its photos for the series campaign', async () => {
  const practice = startPractice()
  const { record } = userByAccount(practice.world, 'shop')!
  // A status of 2 is a refused photo, which the shop can replace. The 0 further down is one under
  // audit, where the shop can do nothing but wait, so the upload goes away.
  record.userDoorAuditStatus = 2
  practice.override('battery baseSettingRuleController/getActGoodsSeriesList', () =>
    ok([{ dName: '甲', dType: '0' }, { dName: '乙', dType: 12 }, { dName: '丙' }]),
  )
  await openApp('/activity/ZAV/FWS-ZDS', 'shop', practice)
  await says('12')
  await says('丙')
  // Two pieces mean that the text occurs once: dType "0" is sold out, and the entry without a
  // dType is not taken for 0.
  expect(document.body.textContent?.split('已抢完')).toHaveLength(2)
  await tap('立即上传')
  await isOn('/pages/login/regtext')
  record.userDoorAuditStatus = 0
  goBack()
  await says('您的门头、营业执照还未审核通过，无法参加此活动，可联系业务经理尽快审核。')
  await expect.element(button('立即上传')).not.toBeInTheDocument()
})

test('an employee enrols the shop it works for, and nothing while that is not known', async () => {
  const practice = startPractice()
  const employer = 'battery appUserService/queryUserInfoById'
  practice.lose(employer)
  await openApp(form, 'employee', practice)
  await says(/^网络异常/)
  await expect.element(button('提交报名信息')).not.toBeInTheDocument()
  practice.restore(employer)
  await tap('重试')
  // The name comes from the provider's record: this employee works for the provider, and the form
  // shows the employer.
  await says(userByAccount(practice.world, 'provider')!.record.userRecordName!)
})
