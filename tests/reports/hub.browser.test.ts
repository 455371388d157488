import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { goBack, topPage } from '@/app/stack'
import { factoryPlatforms } from '@/recycle/reports/handOvers'
import { startPractice } from '../../practice'
import { dayText } from '../../practice/oldBatteries/prices'
import { ok } from '../../practice/practice'
import { people, platforms } from '../../practice/reports/samples'
import { release } from '../../practice/reports/tonnes'
import { button, isOn, openApp, says, tap } from '../app'

const hub = '/recycle/pages/tabBar/batterySale/batterySaleSCZX'
const service = 'battery BaseRecordInfoService/'
const usable = service + 'queryCanuseReportPlatformByWd'
const apply = service + 'updateReportPlatformStatus'

const row = (name: string) => page.getByRole('button', { name })
const tick = (name: string) => page.getByRole('checkbox', { name })
const inSheet = (name: string) =>
  page.getByRole('dialog', { name: '报备平台申请' }).getByRole('button', { name, exact: true }).click()

async function confirmApplication() {
  await inSheet('确定')
  await says('确认提交申请？')
  await button('确定').last().click()
}

test('a supplier picks a platform to report on, and finds the tonnes renewed on return', async () => {
  const practice = await openApp(`${hub}?type=FWSFQBB`, 'transferPoint')
  await expect.element(row('绿循谷城平台')).toHaveTextContent(/可报汽车180吨\s*电动车114.5吨\s*非电动车50吨/)
  await expect.element(button('报备任务列表')).not.toBeInTheDocument()

  await tap('报备申请')
  await tap('绿循老河口平台')
  await isOn('/recycle/pages/ReportOrder/addReportOrder')
  expect(topPage()!.query).toEqual({ type: 'FWSFQBB' })
  await expect.element(page.getByRole('heading', { name: '绿循老河口平台' })).toBeVisible()

  release(practice.world, platforms.unreleased, dayText(), { QcWeight: 1, FqcWeight1: 2, FqcWeight: 3 })
  goBack()
  await expect.element(row('绿循老河口平台').first()).toHaveTextContent(/可报汽车1吨\s*电动车2吨\s*非电动车3吨/)
})

test('platforms that were refused are not taken for none', async () => {
  const practice = startPractice()
  practice.refuse(usable, '平台维护中')
  await openApp(`${hub}?type=YWJLFQBB`, 'manager', practice)
  await says('报备平台读取失败：平台维护中')
  await tap('报备申请')
  await says('平台维护中')

  practice.override(usable, () => ok(''))
  await tap('报备单列表')
  await says('无报备平台')
  await says('暂无可报备平台')
})

test("a factory employee gets the factory's face whatever the type, with the ids of the session", async () => {
  const practice = await openApp(`${hub}?type=FWS`, 'factory')
  await says('我的')
  await row('绿循老河口平台').click()
  await isOn('/recycle/pages/ReportOrder/ReportDetail')
  expect(topPage()!.query).toEqual({
    userType: 'HSGC-YG',
    factoryId: '200600',
    current: '1',
    reportId: platforms.unreleased,
  })
  expect(factoryPlatforms.get()).toHaveLength(2)
  expect(practice.requests.filter(({ endpoint }) => endpoint.startsWith(service))).toEqual([])
})

test('an application names the ticked platforms in list order, and survives a refusal and a lost answer', async () => {
  const practice = await openApp(hub, 'transferPoint')
  await says('已通过2个平台')
  await expect.element(button('报备申请')).not.toBeInTheDocument()
  await row('报备平台申请').click()
  await expect.element(tick('豫北济源平台')).toBeDisabled()
  await expect.element(tick('绿循谷城平台')).toBeDisabled()
  await tick('豫北邯郸').click()
  await tick('豫北安阳平台').click()

  practice.refuse(apply, '资质已过期')
  await confirmApplication()
  await says('资质已过期')
  await expect.element(tick('豫北邯郸')).toBeChecked()

  practice.loseAnswer(apply)
  await confirmApplication()
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument()
  const sent = { type: '1', rpIds: `${platforms.notApplied},${platforms.refused}` }
  expect(practice.sent(apply)).toEqual([sent, sent])
  expect(practice.world.reports.applications[people.transferPoint][platforms.refused]).toBe(1)

  await row('报备平台申请').click()
  await expect.element(tick('豫北安阳平台')).toHaveTextContent('待审核')
  await inSheet('确定')
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument()
  expect(practice.sent(apply)).toHaveLength(2)
})

test('a platform unticked after a try without an answer is shown as applied for', async () => {
  const practice = await openApp(hub, 'transferPoint')
  await row('报备平台申请').click()
  await tick('豫北邯郸').click()
  await tick('豫北安阳平台').click()
  practice.loseAnswer(apply, service + 'queryReportPlatformList')
  await confirmApplication()
  await says('网络异常，提交结果未知')
  practice.restore()
  await tick('豫北安阳平台').click()
  await inSheet('确定')
  await says('记录已有变化，请核对')
  await expect.element(tick('豫北安阳平台')).toHaveTextContent('待审核')
  expect(practice.sent(apply)).toHaveLength(1)
})
