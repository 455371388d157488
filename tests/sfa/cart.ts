import { expect } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import type { Practice } from '../../practice/practice'
import { findOrders } from '../../practice/sales/orders'
import { isOn } from '../app'

export const updateCart = 'sfa actOrder/updateSfaGoodsCart'
export const overQuota = '商品数量超过可购买总数'

/** The counter of a goods; where the cart lies over the list, the one in the cart. */
export const control = (goods: string) => page.getByRole('group', { name: goods }).last()
export const field = (goods: string) => control(goods).getByRole('textbox')
export const plus = (goods: string) => control(goods).getByRole('button', { name: '增加' }).click()
export const shows = (goods: string, count: number) => expect.element(field(goods)).toHaveValue(String(count))

/** The first piece of a goods; a tap counts only once the cart has been read after the last change. */
export const first = (goods: string) =>
  expect
    .poll(async () => (field(goods).query() ? true : void (await plus(goods))), { interval: 400, timeout: 9000 })
    .toBe(true)

export async function enterCount(goods: string, count: number) {
  await field(goods).fill(String(count))
  await userEvent.keyboard('{Enter}')
}

/** Submits on the confirm page and gives the order. */
export async function placeOrder({ world }: Practice) {
  await isOn('/sfa/pages/placeOrder/orderDetail')
  await expect.element(page.getByText('配送服务商：').last()).toBeVisible()
  await page.getByRole('button', { name: '提交订单' }).click()
  await isOn('/sfa/pages/telephoneOrder/orderSubmit')
  return findOrders(world, () => true)[0]
}
