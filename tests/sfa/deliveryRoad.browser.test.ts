import { beforeEach, expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { goBack } from '@/app/stack'
import { startPractice } from '../../practice'
import { labelAddress } from '../../practice/cloud/goods'
import { choosePopUps } from '../../practice/network/popUps'
import type { Practice } from '../../practice/practice'
import { codeOf, skus } from '../../practice/sales/goods'
import { userByAccount } from '../../practice/users'
import { button, isOn, leaveOutPauses, openApp, openBox, reloadApp, says, tap } from '../app'
import { answer, closeScanner, enterCode, codeIsTaken, withoutCamera } from './scanner'

leaveOutPauses()

const take = 'sfa order/robOrder'
const send = 'sfa actOrder/sendOrder'

async function enterAs(account: string, practice: Practice) {
  choosePopUps(practice.world, userByAccount(practice.world, account)!, { first: 'none', second: 'none' })
  const opened = openApp('/home/pages/newHome', account, practice)
  localStorage.setItem('guideFlagMenu', 'true')
  await opened
}

async function deliver(number: number) {
  await tap('电池扫码')
  await enterCode(labelAddress(codeOf(skus.agm60, number)))
  await codeIsTaken()
  await closeScanner()
  await reloadApp()
  await tap('确认送达')
  await answer()
  await says('1只电池配送成功！')
}

beforeEach(withoutCamera)

test("a shop's new order is taken and delivered in two trips on a bad network, and both read it as complete", async () => {
  const practice = startPractice()
  await enterAs('shop', practice)
  await page.getByRole('button', { name: '采购下单' }).first().click()
  for (const count of [1, 2]) {
    await page.getByRole('group', { name: 'AGM60-L2 数量' }).getByRole('button', { name: '增加' }).click()
    await says(`已选${count}件`)
  }
  await tap('去提交')
  await says('共2只，小计￥1240.00')
  await tap('提交订单')
  await isOn('/sfa/pages/telephoneOrder/orderSubmit')
  const row = page.getByRole('article', { name: [...practice.world.salesOrders.values()].at(-1)!.orderNo })

  await enterAs('provider', practice)
  await openBox('新电池', '配送订单')
  await row.getByText('待接单').click()
  practice.refuse(take, '暂不能接单')
  await tap('确认接单')
  await says('暂不能接单')
  practice.lose(take)
  await tap('确认接单')
  await says('网络异常，提交结果未知')
  practice.loseAnswer(take)
  await tap('确认接单')
  await says('接单成功')
  await expect.element(button('扫码送货')).toBeEnabled()
  goBack()
  await row.getByRole('button', { name: '扫码送货' }).click()
  await deliver(1)
  await tap('查看订单')
  await tap('扫码送货')
  await says('待配送数量：1')
  await says('已扫码：0')
  practice.loseAnswer(send)
  await deliver(2)
  await says('0只')
  await tap('查看订单')
  await says('已完成')
  expect(practice.sent(take)).toHaveLength(3)
  expect(practice.sent(send)).toHaveLength(2)

  await enterAs('shop', practice)
  await openBox('新电池', '采购订单')
  await expect.element(row).toHaveTextContent('已配送:2')
  await row.getByText('已完成').click()
  await says('订单已完成哦！')
})
