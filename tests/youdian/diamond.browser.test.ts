import { beforeEach, expect, onTestFinished, test } from 'vitest'
import { page } from 'vitest/browser'
import { globalData } from '@/app/globalData'
import { startPractice } from '../../practice'
import type { Practice } from '../../practice/practice'
import { addPhoto, button, chooseFiles, isOn, openApp, photo, reloadApp, says, tap } from '../app'

const home = '/home/pages/newHome'
const [list, picker, form] = ['list', 'selectZDS', 'add'].map(name => `/partner/pages/diamondShop/${name}`) as [
  string,
  string,
  string,
]
const service = 'battery appUserInfoDiamondService'
const [save, confirm, detail] = ['saveDiamondDetail', 'confirmDiamondInfo', 'findDiamondDetail'].map(
  name => `${service}/${name}`,
) as [string, string, string]

const group = (name: string) => page.getByRole('group', { name })
const stateOf = ({ world }: Practice, userId: string) => world.diamondShops.get(userId)?.userAuditStatus
const notice = '钻石店申请信息确认'

/** The guide of the first visit is read already. */
function openHome(account: string, practice: Practice) {
  const opened = openApp(home, account, practice)
  localStorage.setItem('guideFlagMenu', 'true')
  return opened
}

async function addFilm(field: string) {
  const release = chooseFiles(new File(['film'], 'film.mp4', { type: 'video/mp4' }))
  await group(field).getByRole('button', { name: '上传视频' }).click()
  await expect.element(group(field).getByRole('button', { name: '删除视频' })).toBeVisible()
  release()
}

async function turnTo(row: string) {
  await page.getByRole('button', { name: row }).click()
  await page.getByRole('dialog').getByRole('button', { name: '确定' }).click()
}

beforeEach(async () => onTestFinished(chooseFiles(await photo())))

test('a provider files a shop, which confirms from its home', { timeout: 60_000 }, async () => {
  await page.viewport(375, 812)
  const practice = startPractice()
  await openHome('provider', practice)
  await button('终端商').last().click()
  await page.getByText('钻石店管理').click()
  await isOn(list)
  await says('青山区平安道路救援')
  await tap('新增钻石终端')
  await isOn(picker)
  await page.getByPlaceholder('名称/联系人进行查询').fill('刘敏')
  await tap('搜索')
  await page.getByText('江岸区宏顺汽车维修店').click()
  await isOn(form)

  // The shop's record fills the first rows; the pick outlives a reload.
  await says('湖北省-武汉市-江岸区')
  await reloadApp()
  await says('湖北省-武汉市-江岸区')
  await tap('提交审核')
  await says('请选择领取生日福利日期')
  await turnTo('领取生日福利日期')
  await turnTo('计划店庆月份')
  const count = page.getByPlaceholder('请输入门店签约年销量只数')
  for (const [typed, problem] of [
    ['.', '请输入门店签约年销量只数'],
    ['-200', '请输入门店签约年销量只数'],
    ['0', '年销量只数不可小于120只'],
    ['119', '年销量只数不可小于120只'],
    ['120', '请上传两张钻石店协议'],
  ] as const) {
    await count.fill(typed)
    await tap('提交审核')
    await says(problem)
  }
  await addPhoto(group('钻石店协议'))
  await addPhoto(group('钻石店协议'))
  await tap('提交审核')
  await says('请上传门店及周边环境视频')
  await addFilm('门店及周边环境视频')
  await addFilm('店内环境视频上传')

  practice.refuse(save, '该终端资料不完整')
  await tap('提交审核')
  await says('该终端资料不完整')
  practice.lose(save)
  await tap('提交审核')
  await says('网络异常，提交结果未知')
  practice.loseAnswer(save)
  const before = practice.sent(save).length
  await tap('提交审核')
  await says('提交成功')
  await isOn(list)
  expect(practice.sent(save).slice(before)).toEqual([
    {
      userId: '100201',
      userAreaId: '420102',
      userAddress: '江岸区解放大道 1560 号附 6 号',
      userLat: '30.631904',
      userLng: '114.306218',
      userDoorImgId: '9001',
      userLicenseImgId: '9002',
      birthdayDate: '01-01',
      anniversaryMonth: '1',
      signBatteryCount: '120',
      agreementImgId: expect.stringMatching(/^\d+,\d+$/),
      shopInsideVideo: expect.stringMatching(/^\d+$/),
      shopOutsideVideo: expect.stringMatching(/^\d+$/),
    },
  ])
  await expect.element(page.getByRole('tab', { name: '待确认/审核' })).toHaveAttribute('aria-selected', 'true')
  await says('江岸区宏顺汽车维修店')

  await openHome('shop', practice)
  await says(notice)
  await tap('去确认')
  await isOn(form)
  await tap('退回')
  await tap('确定')
  await says('请填写退回原因')
  await tap('取消')
  await tap('确认')
  await says('保存成功')
  await isOn(home)
  expect(stateOf(practice, '100201')).toBe('1')
  // The tab's copy of the log-in has changed as well.
  await reloadApp()
  await says('认证店协议需求提醒')
  expect(page.getByText(notice).elements()).toEqual([])
})

test('a returned application is corrected and filed again', async () => {
  const practice = await openApp(`${form}?userRecordNo=V100222&userAuditStatus=0`, 'remindedShop')
  await tap('退回')
  await page.getByPlaceholder('备注，最多200字').fill('年销量写错了')
  practice.loseAnswer(confirm)
  await tap('确定')
  await says('保存成功')
  expect(practice.sent(confirm)).toEqual([{ checkRemark: '年销量写错了', userAuditStatus: '2', id: '8801' }])

  await openApp(list, 'provider', practice)
  await page.getByRole('tab', { name: '审核不通过' }).click()
  await page.getByText('东西湖区常青汽车电器').click()
  await says('年销量写错了')
  await page.getByPlaceholder('请输入门店签约年销量只数').fill('360')
  await group('钻石店协议').getByRole('button', { name: '删除照片2' }).click()
  await addPhoto(group('钻石店协议'))
  await tap('提交审核')
  await says('提交成功')
  await isOn(list)
  expect(practice.sent(save)).toMatchObject([{ userId: '100222', signBatteryCount: '360' }])
  expect(stateOf(practice, '100222')).toBe('0')
})

test('a correction waits for the reason of a second return', async () => {
  const practice = await openApp(`${form}?userRecordNo=V100215&userAuditStatus=2`, 'provider')
  await page.getByPlaceholder('请输入门店签约年销量只数').fill('360')
  Object.assign(practice.world.diamondShops.get('100215')!, { checkRemark: '生日不对', birthdayDate: '06-08' })
  await tap('提交审核')
  await says('记录已有变化，请核对')
  await says('生日不对')
  expect(practice.sent(save)).toEqual([])
  await tap('提交审核')
  await says('提交成功')
  expect(practice.sent(save)).toMatchObject([{ signBatteryCount: '360', birthdayDate: '06-08' }])
})

test('a shop that a colleague has filed since it was picked is not filed again', { timeout: 60_000 }, async () => {
  const practice = startPractice()
  await openApp(picker, 'provider', practice)
  await page.getByText('江岸区宏顺汽车维修店').click()
  await turnTo('领取生日福利日期')
  await turnTo('计划店庆月份')
  await page.getByPlaceholder('请输入门店签约年销量只数').fill('200')
  await addPhoto(group('钻石店协议'))
  await addPhoto(group('钻石店协议'))
  await addFilm('门店及周边环境视频')
  await addFilm('店内环境视频上传')
  practice.world.diamondShops.set('100201', practice.world.diamondShops.get('100217')!)
  await tap('提交审核')
  await says('记录已有变化，请核对')
  await isOn(list)
  expect(practice.sent(save)).toEqual([])
})

test('a shop confirms only the application that it has seen', async () => {
  const practice = await openApp(`${form}?userRecordNo=V100222&userAuditStatus=0`, 'remindedShop')
  await says('240')
  practice.world.diamondShops.get('100222')!.signBatteryCount = 2400
  await tap('确认')
  await says('记录已有变化，请核对')
  await says('2400')
  expect(practice.sent(confirm)).toEqual([])
  await tap('确认')
  await says('保存成功')
})

test.each([
  ['a stale notice', 'userRecordNo=V100217&userAuditStatus=0', 'shop'],
  ['a stale list', 'userRecordNo=V100217&userAuditStatus=2', 'provider'],
  ["a provider's own filing", 'userRecordNo=V100222&userAuditStatus=0', 'provider'],
])('nothing can be changed from %s', async (_, query, account) => {
  await openApp(`${form}?${query}`, account)
  await expect.element(group('钻石店协议')).toBeVisible()
  for (const name of ['提交审核', '退回', '确认', '添加照片', '删除照片1']) expect(button(name).elements()).toEqual([])
})

test('a form never shows another shop than its own', async () => {
  const pick = { userId: '100214', userRecordNo: 'V100214', userRecordName: '洪山区驰加汽车服务中心' }
  const practice = startPractice()
  practice.refuse(detail, '系统繁忙')
  await openApp(`${form}?userRecordNo=V100215&userAuditStatus=2`, 'provider', practice, { diamondShopInfo: pick })
  await says('系统繁忙')
  expect(button('提交审核').elements()).toEqual([])

  await openApp(`${form}?userRecordNo=V100201&userId=100201`, 'provider', practice, { diamondShopInfo: pick })
  await says('请返回重新选择钻石终端')
  expect(page.getByText(pick.userRecordName).elements()).toEqual([])
})

test('a shop without a known district is filed with one that the provider picks', async () => {
  const pick = { userId: '100201', userRecordNo: 'V100201', userRecordName: '宏顺汽车维修店' }
  const unknown = { dealerArea: null, userAreaId: '0', userAddress: null }
  const address = `${form}?userRecordNo=V100201&userId=100201`
  await openApp(address, 'provider', startPractice(), { diamondShopInfo: { ...pick, ...unknown } })
  await says(pick.userRecordName)
  await tap('提交审核')
  await says('请选择所在地区')
})

test('the notice ends when the application shows an answer that was lost', async () => {
  const practice = await openApp(`${form}?userRecordNo=V100222&userAuditStatus=0`, 'remindedShop')
  await expect.element(button('确认')).toBeVisible()
  practice.override(confirm, async (_request, next) => {
    await next()
    practice.lose(detail)
    throw new Error('lost')
  })
  await tap('确认')
  await says('网络异常，提交结果未知')
  practice.restore()
  await reloadApp()
  await expect.element(group('钻石店协议')).toBeVisible()
  expect(button('确认').elements()).toEqual([])
  expect(globalData.loginReply?.baseUserInfoDiamond).toBe('')
})
