import { expect, onTestFinished, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { withQuery } from '@/app/registry'
import { goBack } from '@/app/stack'
import { startPractice } from '../../practice'
import type { Practice } from '../../practice/practice'
import { userByAccount } from '../../practice/users'
import { attendanceIdOf, lastMonth } from '../../practice/visits/attendance'
import { customerOf, visited } from '../../practice/visits/records'
import { button, chooseFiles, isOn, openApp, photo, reloadApp, says, tap } from '../app'

const pages = '/partner/pages/punchClock'
const service = 'battery attendanceService'
const clockIn = `${service}/clockIn`
const dayRecords = `${service}/selectClockInDate`
const explain = `${service}/saveExceptionDesc`

const gone = (text: string) => expect.element(page.getByText(text, { exact: true })).not.toBeInTheDocument()
const close = () => button('关闭').click()

async function withCamera() {
  onTestFinished(chooseFiles(await photo()))
}

/** The clock page of somebody with a registered face and nothing to explain. */
async function openClock(account = 'manager', practice = startPractice()) {
  await withCamera()
  const { users, exceptions } = practice.world.attendance
  users.get(attendanceIdOf(practice.world, account))!.picId = '9151'
  exceptions.length = 0
  await openApp(`${pages}/index`, account, practice)
  await says(/^湖北省武汉市/)
  await expect.poll(() => practice.sent(dayRecords).length).toBe(1)
  await says(/^管辖区域：./)
  return practice
}

/** What the map service says from now on. */
const standAt = (practice: Practice, address: string, city: string) =>
  practice.override('map ws/geocoder/v1/', async (_request, next) => {
    const reply = await next<{ result: { address: string; address_component: { province: string; city: string } } }>()
    reply.result.address = address
    Object.assign(reply.result.address_component, { province: address.slice(0, 3), city })
    return reply
  })

/** From Wuhan. */
async function moveTo(practice: Practice, address: string, city: string) {
  standAt(practice, address, city)
  await page.getByRole('button', { name: /^湖北省武汉市/ }).click()
  await says(address)
}

const isClockedIn = () => says('今天已打卡')
const countOf = ({ world }: Practice) => world.attendance.clockIns.length

test('a manager is refused without a face, registers it and clocks in', async () => {
  await withCamera()
  const practice = await openApp('/sfa/pages/myCenter/myCenter', 'manager')
  await page.getByText('考勤打卡').click()
  await says('考勤异常提醒')
  await tap('取消')
  await says(/^湖北省武汉市/)

  await tap('打卡')
  await says('考勤打卡失败')
  await says('失败原因：未录入人脸照片，请先录入人脸')
  await tap('重新录入人脸')
  await isOn(`${pages}/uploading`)
  await says('尚未录入人脸照片')

  await expect.element(button('完成')).not.toBeInTheDocument()
  await tap('重新拍照上传')
  practice.refuse(`${service}/uploadFaceBody`, '未检测到人脸')
  await tap('完成')
  await says('未检测到人脸')
  await expect.element(button('完成')).not.toBeInTheDocument()
  practice.restore()
  await tap('重新拍照上传')
  await gone('未检测到人脸')
  // A cheap phone drops the app while its camera is open.
  await reloadApp()
  await tap('完成')
  await says('上传成功')
  const { userId, picId } = practice.sent(`${service}/uploadFaceBody`)[1]
  expect(practice.world.attendance.users.get(userId)!.picId).toBe(picId)

  await openApp(`${pages}/index`, 'manager', practice)
  await tap('取消')
  await says(/^湖北省武汉市/)
  await tap('打卡')
  await says('考勤打卡成功')
  await says(/^打卡时间：\d{4}-\d\d-\d\d \d\d:\d\d:\d\d$/)
  expect(practice.sent(clockIn)[1]).toMatchObject({
    userId,
    provinceName: '湖北省',
    cityName: '武汉市',
    addr: expect.stringContaining('江岸区'),
    clockInType: '1',
  })
  await close()
  await isClockedIn()
  await tap('打卡')
  await says('今日已打卡，请勿重复打卡')
  expect(practice.sent(clockIn)).toHaveLength(2)
})

test('outside the area one clock-in a day is possible, after a question', async () => {
  const practice = await openClock('rep')
  await tap('打卡')
  await says('不在打卡区域内，是否继续打卡？')
  await tap('取消')
  await gone('不在打卡区域内，是否继续打卡？')
  expect(practice.sent(clockIn)).toEqual([])

  await tap('打卡')
  await tap('确定')
  await says('考勤打卡成功')
  await says('（范围外打卡）')
  await close()
  await says('今天已打卡（范围外打卡）')
  await tap('打卡')
  await says('今天已进行一次范围外打卡，请勿重复打卡')
})

test('when the tap is too old for the camera, another one opens it', async () => {
  const practice = await openClock()
  const activation = vi.spyOn(navigator, 'userActivation', 'get')
  onTestFinished(() => activation.mockRestore())
  activation.mockReturnValue({ isActive: false, hasBeenActive: true })
  await tap('打卡')
  await says('请拍摄人脸照片完成打卡')
  expect(practice.sent(clockIn)).toEqual([])
  await tap('拍照')
  await says('考勤打卡成功')
})

test('a clock-in that was lost on its way is made by the next tap', async () => {
  const practice = await openClock()
  const before = countOf(practice)
  practice.lose(clockIn)
  await tap('打卡')
  await says('网络异常，提交结果未知')
  expect(countOf(practice)).toBe(before)
  practice.restore()
  await tap('打卡')
  await says('考勤打卡成功')
  expect(countOf(practice)).toBe(before + 1)
})

test('a clock-in whose answer was lost is found among the records of the day', async () => {
  const practice = await openClock()
  const before = countOf(practice)
  practice.loseAnswer(clockIn)
  await tap('打卡')
  await says('考勤打卡成功')
  await close()
  await isClockedIn()
  expect(countOf(practice)).toBe(before + 1)
})

test('a clock-in that nobody could look up is not made twice', async () => {
  const practice = await openClock()
  const before = countOf(practice)
  practice.override(clockIn, async (_request, next) => {
    await next()
    practice.lose(dayRecords)
    throw new Error('lost')
  })
  await tap('打卡')
  await says('网络异常，提交结果未知')
  practice.restore()
  await tap('打卡')
  await says('上次提交已成功，请核对')
  await says('考勤打卡成功')
  // Nobody knows when and where that was.
  expect(page.getByText(/^打卡时间/).query()).toBeNull()
  expect(countOf(practice)).toBe(before + 1)
})

test('a clock-in that may still arrive is made a second time only when the user says so', async () => {
  const practice = await openClock()
  const before = countOf(practice)
  const arrive = practice.late(clockIn)
  await tap('打卡')
  await says('网络异常，提交结果未知')
  practice.restore()
  await reloadApp()
  await says(/^湖北省武汉市/)
  await tap('打卡')
  await says('上次提交的结果未知，再次提交可能重复或被其覆盖，仍要提交吗？')
  await tap('取消')
  expect(practice.sent(clockIn)).toHaveLength(1)

  await arrive()
  await tap('打卡')
  await says('上次提交已成功，请核对')
  expect(countOf(practice)).toBe(before + 1)
})

test('a former clock-in outside the area does not stand for the one inside it', async () => {
  const practice = await openClock('rep')
  practice.override(clockIn, async (_request, next) => {
    await next()
    practice.lose(dayRecords)
    throw new Error('lost')
  })
  await tap('打卡')
  await tap('确定')
  await says('网络异常，提交结果未知')
  practice.restore()
  await moveTo(practice, '湖北省襄阳市樊城区长虹路8号', '襄阳市')
  await tap('打卡')
  await says('考勤打卡成功')
  expect(practice.world.attendance.clockIns.slice(-2).map(({ type }) => type)).toEqual(['2', '1'])
})

test('a clock-in outside the area does not stand for a lost one inside it', async () => {
  const practice = await openClock()
  practice.lose(clockIn)
  await tap('打卡')
  await says('网络异常，提交结果未知')
  practice.restore()
  await moveTo(practice, '河北省石家庄市长安区中山东路18号', '石家庄市')
  await tap('打卡')
  await tap('确定')
  await says('（范围外打卡）')
  await close()
  practice.restore()
  await page.getByRole('button', { name: /^河北省/ }).click()
  await says(/^湖北省武汉市/)
  await tap('打卡')
  await says('考勤打卡成功')
  expect(practice.world.attendance.clockIns.slice(-2).map(({ type }) => type)).toEqual(['2', '1'])
})

test('what could not be read at first is read by the tap', async () => {
  await withCamera()
  const practice = startPractice()
  practice.world.attendance.exceptions.length = 0
  for (const endpoint of ['queryAttenUserList', 'selectClockInDate']) practice.refuse(`${service}/${endpoint}`, '繁忙')
  await openApp(`${pages}/index`, 'rep', practice)
  await says('考勤信息读取失败：繁忙')
  await says(/^湖北省武汉市/)
  practice.restore()
  await tap('打卡')
  await says('不在打卡区域内，是否继续打卡？')
})

test('a page that stays open overnight lets its user clock in on the new day', async () => {
  const practice = await openClock()
  await tap('打卡')
  await says('考勤打卡成功')
  await close()
  await isClockedIn()

  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 24 * 3_600_000 })
  onTestFinished(() => void vi.useRealTimers())
  await tap('打卡')
  await says('考勤打卡成功')
  const [first, second] = practice.world.attendance.clockIns.slice(-2)
  expect(second.date > first.date).toBe(true)
})

test('whoever has come into the area since the page was opened clocks in there', async () => {
  const practice = await openClock('rep')
  standAt(practice, '湖北省襄阳市樊城区长虹路8号', '襄阳市')
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 6 * 60_000 })
  onTestFinished(() => void vi.useRealTimers())
  await tap('打卡')
  await says('考勤打卡成功')
  expect(practice.world.attendance.clockIns.at(-1)).toMatchObject({ type: '1' })
})

test('without an attendance record nobody sees the clock-ins of others', async () => {
  const practice = startPractice()
  userByAccount(practice.world, 'manager')!.user = { kqdk: 1 }
  for (const path of ['index', 'cardRecord', 'uploading']) {
    await openApp(`${pages}/${path}`, 'manager', practice)
    await says('没有您的考勤信息，请联系人事维护')
  }
  for (const name of ['queryAttenUserList', 'selectClockInDate', 'selectClockInMonth'])
    expect(practice.sent(`${service}/${name}`)).toEqual([])
})

test('a manager without a face registers it from the visit; a refused visit is no success', async () => {
  await withCamera()
  const practice = startPractice()
  const form = '/customerVisit/pages/FWS/addVisited'
  const info = JSON.stringify(customerOf(practice.world, visited.near))
  await openApp(withQuery(form, { info, label: 1 }), 'manager', practice)
  await tap('到店拍照签到')
  await says('失败原因：未录入人脸照片，请先录入人脸')
  await tap('重新录入人脸')
  await isOn(`${pages}/uploading`)
  await tap('重新拍照上传')
  await tap('完成')
  await says('上传成功')
  goBack()
  await isOn(form)

  practice.refuse('sfa vlmVisit/visitSignIn', '客户已停用')
  await tap('到店拍照签到')
  await says('客户已停用')
  expect(countOf(practice)).toBe(countOf(startPractice()) + 1)
  await gone('考勤打卡成功')
})

test('a manager explains an exception', async () => {
  await withCamera()
  const practice = await openApp('/sfa/pages/myCenter/myCenter', 'manager')
  await page.getByText('考勤打卡').click()
  await tap('填写异常考勤说明')
  await says(`${lastMonth()}考勤异常说明`)

  // The backend decides whether an explanation needs its photo.
  await tap('提交')
  await says('请上传考勤异常说明照片')
  await tap('说明照片')
  await expect.element(button('说明照片').getByRole('presentation')).toBeVisible()
  practice.lose(explain)
  await tap('提交')
  await says('网络异常，提交结果未知')
  practice.loseAnswer(explain)
  await tap('提交')
  await says('提交成功')
  await isOn(`${pages}/index`)
  const [exception] = practice.world.attendance.exceptions
  expect(practice.sent(explain).at(-1)).toEqual({ recordId: exception.id, descId: exception.exceptionDesc })

  await openApp(`${pages}/errorRecord?month=${lastMonth()}`, 'manager', practice)
  await expect.element(button('说明照片').getByRole('presentation')).toBeVisible()
  await expect.element(button('提交')).not.toBeInTheDocument()
})

test('the personnel office looks through the month of a manager', async () => {
  const practice = await openApp('/sfa/pages/myCenter/myCenter', 'attendance')
  await page.getByText('考勤记录').click()
  await page.getByPlaceholder('输入名称').fill('周文涛')
  await tap('搜索')
  await gone('孙浩')
  await page.getByRole('button', { name: /周文涛/ }).click()
  await says('管辖区域：湖北省武汉市,湖北省宜昌市')

  await tap('上个月')
  await says(/^当月打卡\d\d天,有效\d\d天,范围外\d天$/)
  const day = page.getByRole('button', { name: /^\d+月\d+日 范围外$/ }).first()
  await day.click()
  await says('河北省石家庄市长安区中山东路18号')

  await page.getByText('查看详情').click()
  await says(`${lastMonth()}考勤异常说明`)
  await says('未提交说明')
  await expect.element(button('提交')).not.toBeInTheDocument()
  goBack()
  await isOn(`${pages}/cardRecord`)

  const userId = attendanceIdOf(practice.world, 'manager')
  const asked = ['selectClockInMonth', 'selectClockInDate', 'getStasticsMonthExistsAttenExceptionDetail']
  for (const name of asked)
    expect(new Set(practice.sent(`${service}/${name}`).map(fields => fields.userId))).toEqual(new Set([userId]))
})
