import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { goBack, topPage } from '@/app/stack'
import { startPractice } from '../../practice'
import type { Practice } from '../../practice/practice'
import { button, isOn, openApp, reloadApp, says, tap } from '../app'

const providers = '/customerVisit/pages/FWS/list'
const detail = '/customerVisit/pages/detail'
const decide = 'battery appUserService/updateUserData'
const review = 'battery appUserService/review'
const chief = 'battery ydUserService/querySZ'

const waits = '宜昌众联汽配服务部'
const maybeDone = '网络异常，申请可能已处理，请刷新列表查看'

const row = (name: string) => page.getByRole('article').filter({ hasText: name })
/** Beside the one that opens the row, which has no text. */
const buttonsOf = (name: string) => row(name).getByRole('button').filter({ hasText: /./ }).elements()
const rowButton = (name: string, text: string) => row(name).getByRole('button', { name: text, exact: true })
const tab = (name: string) => page.getByRole('tab', { name }).click()

async function confirm(name: string, text: string, question: string) {
  await rowButton(name, text).click()
  await says(question)
  await tap('确定')
}

async function openRequests(account: string, practice?: Practice) {
  const opened = await openApp(providers, account, practice)
  await tab('待省总审核')
  return opened
}

test('a manager withdraws a request to lock a provider, from the role home on', async () => {
  const practice = await openApp('/home/pages/newHome', 'manager')
  await page.getByText('服务商列表').click()
  await isOn(providers)
  await tab('待省总审核')
  await expect.element(row(waits)).toHaveTextContent('周文涛将状态改为“锁定”')
  await confirm(waits, '撤销申请', '确定撤销申请吗？')
  await says('操作成功')
  await expect.element(row(waits)).not.toBeInTheDocument()
  expect(practice.sent(decide)).toEqual([{ type: '0', id: '990004', ywjlId: '100301', reviewNote: '' }])
  expect(page.getByRole('button', { name: '审核通过' }).elements()).toEqual([])
  // The role home had asked already.
  expect(practice.sent(chief)).toHaveLength(1)
  await isOn(providers)
})

test('the head of a province refuses one request with a reason and approves another without it', async () => {
  const practice = await openRequests('chief')
  const remark = page.getByPlaceholder('备注，最多200字')
  await rowButton(waits, '审核不通过').click()
  await tap('确定')
  await says('请填写不通过原因')
  await remark.fill('货款未结清')
  await tap('取消')
  await rowButton(waits, '审核不通过').click()
  await expect.element(remark).toHaveValue('')

  // Whatever happens on the way, the reason stays until it has arrived.
  await remark.fill('货款未结清')
  practice.refuse(decide, '系统繁忙')
  await tap('确定')
  await says('系统繁忙')
  practice.lose(decide)
  await tap('确定')
  await says(maybeDone)
  await expect.element(remark).toHaveValue('货款未结清')
  practice.loseAnswer(decide)
  await tap('确定')
  await says('操作成功')
  await expect.element(remark).not.toBeInTheDocument()
  await expect.element(row(waits)).not.toBeInTheDocument()
  practice.restore(decide)

  await confirm('孝感市鑫源汽配', '审核通过', '确定审核通过吗？')
  await expect.element(row('孝感市鑫源汽配')).not.toBeInTheDocument()
  expect(practice.sent(decide).at(-1)).toEqual({ type: '2', id: '990002', ywjlId: '100302', reviewNote: '' })
  expect(practice.world.users.get('100123')?.record.userStatus).toBe(-1)

  await tab('审核不通过')
  await expect.element(row(waits)).toHaveTextContent('周文涛审核不通过，不通过原因：货款未结清')
  expect(buttonsOf(waits)).toEqual([])
})

test.each([
  ['manager', '撤销申请', '确定撤销申请吗？'],
  ['chief', '审核通过', '确定审核通过吗？'],
])('%s: a decision without an answer is neither done nor refused', async (account, text, question) => {
  const practice = await openRequests(account)
  practice.refuse(decide, '该申请已处理')
  await confirm(waits, text, question)
  await says('该申请已处理')
  practice.lose(decide)
  await confirm(waits, text, question)
  await says(maybeDone)
  await expect.element(row(waits)).toBeVisible()
  practice.loseAnswer(decide)
  await confirm(waits, text, question)
  await expect.poll(() => practice.sent(decide)).toHaveLength(3)
  await says(maybeDone)
  await tab('已审核通过')
  await tab('待省总审核')
  await expect.element(row('孝感市鑫源汽配')).toBeVisible()
  expect(row(waits).elements()).toEqual([])
})

test('a request is withdrawn also where the search does not find it by its name', async () => {
  const practice = await openRequests('manager')
  practice.override('battery appUserService/queryUpdateUser', (asked, next) =>
    asked.fields.userKey ? { status: 200, data: [], total: 0 } : next(),
  )
  await confirm(waits, '撤销申请', '确定撤销申请吗？')
  await says('操作成功')
})

test('who decides must be known: no button before the answer, a refusal makes a manager', async () => {
  const practice = startPractice()
  practice.lose(chief)
  await openRequests('chief', practice)
  await says('审核权限读取失败：网络异常')
  await expect.element(row(waits)).toBeVisible()
  expect(buttonsOf(waits)).toEqual([])
  practice.refuse(chief, '系统繁忙')
  await tap('重试')
  await expect.element(rowButton(waits, '撤销申请')).toBeVisible()
  practice.restore(chief)
  await reloadApp()
  await tab('待省总审核')
  await expect.element(rowButton(waits, '审核通过')).toBeVisible()
})

test('a manager locks a provider and unlocks it again; a rep has no such button', async () => {
  const practice = await openApp(providers, 'manager')
  practice.refuse(review, '该服务商有在途订单')
  await confirm(waits, '锁定', `确定锁定${waits}？`)
  await says('该服务商有在途订单')
  practice.lose(review)
  await confirm(waits, '锁定', `确定锁定${waits}？`)
  await says('网络异常，提交结果未知')
  await expect.element(rowButton(waits, '锁定')).toBeVisible()
  practice.loseAnswer(review)
  await confirm(waits, '锁定', `确定锁定${waits}？`)
  await expect.element(rowButton(waits, '解锁')).toBeVisible()
  practice.restore(review)
  await confirm(waits, '解锁', `确定解锁${waits}？`)
  await expect.element(rowButton(waits, '锁定')).toBeVisible()
  expect(practice.sent(review).map(({ type }) => type)).toEqual(['3', '3', '3', '4'])
  await isOn(providers)

  await openApp(providers, 'oilrep', practice)
  await expect.element(row(waits)).toBeVisible()
  expect(buttonsOf(waits)).toEqual([])
  await tab('待省总审核')
  await says('暂无申请')
  expect(practice.sent(chief)).toHaveLength(1)
})

test('nothing is decided on a row that a colleague has changed meanwhile', async () => {
  const practice = await openRequests('chief')
  await expect.element(row(waits)).toBeVisible()
  const { world } = practice
  world.statusRequests = world.statusRequests.filter(({ userId }) => userId !== '100104')
  await confirm(waits, '审核通过', '确定审核通过吗？')
  await says('记录已有变化，请核对')
  await expect.element(row(waits)).not.toBeInTheDocument()
  expect(practice.sent(decide)).toEqual([])

  await tab('已审核通过')
  await expect.element(rowButton(waits, '锁定')).toBeVisible()
  world.users.get('100104')!.record.userStatus = -1
  await confirm(waits, '锁定', `确定锁定${waits}？`)
  await says('记录已有变化，请核对')
  await expect.element(rowButton(waits, '解锁')).toBeVisible()
  expect(practice.sent(review)).toEqual([])
  // The tab and the search outlive a reload.
  await page.getByPlaceholder('关键字查询服务商').fill('众联')
  await tab('待省总审核')
  await reloadApp()
  await expect.element(page.getByRole('tab', { name: '待省总审核' })).toHaveAttribute('aria-selected', 'true')
  await expect.element(page.getByPlaceholder('关键字查询服务商')).toHaveValue('众联')
})

test('the detail belongs to the tapped customer, and is corrected in the right way', async () => {
  const practice = await openApp(providers, 'manager')
  await row(waits).click()
  await isOn(detail)
  await expect.element(button('门头照片')).toBeVisible()
  await page.getByRole('tab', { name: '积分明细' }).click()
  await says(/积分抽奖/)
  await page.getByRole('tab', { name: '地址' }).click()
  await expect.element(page.getByRole('img', { name: '地址' }).first()).toBeVisible()
  await tap('编辑')
  await isOn('/pages/login/regtext')
  await says('编辑信息')
  expect(topPage()?.query).toMatchObject({ nopass: 'true', baseUserInfo: '100104', ywjlbj: 'true' })
  goBack()
  await isOn(detail)

  await openApp('/customerVisit/pages/ZDS/list', 'manager', practice, { detuserId: '100104' })
  await page.getByPlaceholder('关键字查询客户').fill('驰加')
  await tap('搜索')
  await says('共查询到 1 个终端商')
  const shop = row('洪山区驰加汽车服务中心')
  await expect.element(shop).toHaveTextContent('审核通过')
  await expect.element(shop).toHaveTextContent('售后培训')
  await shop.click()
  await isOn(detail)
  await reloadApp()
  await expect.element(button('门头照片或车辆照片')).toBeVisible()
  await expect.element(page.getByRole('heading', { name: '洪山区驰加汽车服务中心' })).toBeVisible()
  // Orders and buttons belong to the provider's own page.
  expect(page.getByRole('button', { name: '设置员工' }).elements()).toEqual([])
  await tap('编辑')
  await isOn('/pages/login/regtext')
  expect(topPage()?.query).toMatchObject({ baseUserInfo: '100214', fwsbj: 'true' })
})

test("the order cloud's licence stands in for one that the master record lacks", async () => {
  const practice = startPractice()
  const { record, accounts } = practice.world.users.get('100104')!
  Object.assign(accounts.qorda!, { d_business_license_img_id: '9142' })
  const licence = page.getByRole('button', { name: '营业执照' }).getByRole('presentation')
  await openApp(`${detail}?type=FWS&userId=100104`, 'manager', practice)
  await expect.element(licence).not.toHaveAttribute('src', expect.stringContaining('9142'))
  record.userLicenseImgId = 0
  await reloadApp()
  await expect.element(licence).toHaveAttribute('src', expect.stringContaining('9142'))
})
