import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { goBack } from '@/app/stack'
import { button, isOn, openApp, reloadApp, says, tap } from '../app'

const service = 'sfa vlmCustomizeInfoClassApp'
const getList = `${service}/getList`

test('the categories come with the first lessons, and go out with every later question', async () => {
  const practice = await openApp('/activity/redskinsClass/list', 'shop')
  const last = () => practice.sent(getList).at(-1)
  await says('起动电池：选型三步法（第1课）')
  expect(last()).toMatchObject({ userType: 'ZDS', classTypId: '', classTypId2: '', infoContent: '', page: '1' })
  await expect.element(button('产品知识')).toHaveAttribute('aria-pressed', 'true')

  await page
    .getByText(/第10课/)
    .first()
    .element()
    .scrollIntoView()
  await expect.poll(last).toMatchObject({ classTypId: '9101', classTypId2: '9201', page: '2' })

  await page.getByRole('tab', { name: '锂电池' }).click()
  await expect.poll(last).toMatchObject({ classTypId: '9101', classTypId2: '9203', page: '1' })
  await says('锂电池：选型三步法（第1课）')
  await page.getByPlaceholder('搜索内容').fill('检测')
  await tap('搜索')
  await expect.poll(last).toMatchObject({ classTypId2: '9203', infoContent: '检测' })

  // After-sales lessons have no second level.
  await tap('售后服务')
  await expect.poll(last).toMatchObject({ classTypId: '9103', classTypId2: '', infoContent: '检测' })
  await says('售后服务：冬季检测要点（第2课）')
  expect(page.getByRole('tab').query()).toBeNull()
  await tap('门店经营')
  await expect.element(page.getByRole('tab', { name: '陈列' })).toHaveAttribute('aria-selected', 'true')
  expect(last()).toMatchObject({ classTypId: '9104', classTypId2: '' })

  await reloadApp()
  await expect.element(button('门店经营')).toHaveAttribute('aria-pressed', 'true')
  expect(last()).toMatchObject({ classTypId: '9104', classTypId2: '', infoContent: '检测', page: '1' })
})

test('a refused category says so and can be asked for again', async () => {
  const practice = await openApp('/activity/redskinsClass/list', 'shop')
  await says('起动电池：选型三步法（第1课）')
  practice.refuse(getList, '课程维护中')
  await tap('销售技巧')
  await says('课程维护中，点此重试')
  // The lessons that were seen stand again, under their own category.
  await says('起动电池：选型三步法（第1课）')
  expect(page.getByRole('tab').elements().length).toBeGreaterThan(0)
  practice.restore()
  await tap('课程维护中，点此重试')
  await says('开口话术：选型三步法（第1课）')
})

test('a lesson counts its reader once and plays the video that was tapped', async () => {
  const practice = await openApp('/activity/redskinsClass/list', 'manager')
  await page.getByRole('button', { name: /第2课/ }).dblClick()
  await isOn('/activity/redskinsClass/detail')
  const [asked] = practice.sent(getList)
  expect(practice.sent(`${service}/readClass`)).toEqual([
    { infoId: '9101920102', userType: 'YWJL', userRecordNo: asked.userRecordNo },
  ])
  const player = () => document.querySelector('video')!
  await expect.poll(() => player()?.src).toMatch(/1\.mp4$/)
  await tap('三、常见错误与处理')
  await expect.poll(() => player().src).toMatch(/3\.mp4$/)
  await expect.element(button('三、常见错误与处理')).toHaveAttribute('aria-pressed', 'true')

  await goBack()
  expect(practice.sent(getList)).toHaveLength(1)
})

test('a written lesson shows its summary and its text', async () => {
  await openApp('/activity/redskinsClass/detail?classModel=1&infoId=9101920101', 'shop')
  await says(/^摘要：用三分钟讲清/)
  await says('最后推荐两款并说明差别')
})
