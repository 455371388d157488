import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import type { StoredVisit } from '../../practice/visits/records'
import { startPractice } from '../../practice'
import { button, openLink, says } from '../app'

async function openDetail(text: string, change: Partial<StoredVisit> = {}) {
  const practice = startPractice()
  const link = practice.areas.flatMap(area => area.links).find(link => link.text === text)!
  const visitNo = /"visitNo":"(\w+)"/.exec(decodeURIComponent('page' in link ? link.page : ''))?.[1]
  Object.assign(
    practice.world.fieldVisits.find(visit => visit.visitNo === visitNo)!,
    change,
  )
  await openLink(link, practice)
}
const row = (label: string) => page.getByText(label, { exact: true }).element().closest('.info-row')
const rowSays = (label: string, value: string) => expect.poll(() => row(label)?.textContent?.trim()).toBe(label + value)
const isMissing = (text: string) => expect.element(page.getByText(text, { exact: true })).not.toBeInTheDocument()

test('an oil visit to a shop names its dealer without the number, and why nothing was ordered', async () => {
  await openDetail('机油终端拜访详情', {
    puserId: '武汉鼎盛商贸,13800000001',
    replenishmentAmount: 0,
    replenishmentAttachment: '9141,9142,9141',
    hasReplenishment: '1',
    unReplenishmentReason: '库存充足,资金紧张',
  })
  await rowSays('上级经销商', '武汉鼎盛商贸')
  await rowSays('当次补货金额(元)', '0')
  await says('资金紧张')
  await expect.element(button('查看照片3')).toBeVisible()
  await expect.element(button('添加照片')).not.toBeInTheDocument()
})

test('an oil visit without photos, dealer and reasons leaves their places empty', async () => {
  await openDetail('机油终端拜访详情', {
    puserId: ',',
    replenishmentAttachment: null,
    hasReplenishment: 0,
    unReplenishmentReason: '资金紧张',
  })
  await rowSays('上级经销商', '')
  await isMissing('未补货原因')
  await expect.element(button('添加照片')).not.toBeInTheDocument()
})

test('an oil visit to a dealer shows a stored 0 and no model rows where there are none', async () => {
  await openDetail('机油经销商拜访详情', { vlmVisitShipmentGoods: null })
  await rowSays('近一个月新增终端数量(家)', '0')
  await says('新品推广')
  await expect.element(page.getByText(/^型号/)).not.toBeInTheDocument()
})

test('a survey without a sign-in shows the customer alone', async () => {
  await openDetail('大客户拜访详情', { visitSignInTime: '' })
  await says('暂无数据')
  await says(/^洪山区驰加汽车服务中心/)
  await isMissing('门店销量情况')
})
