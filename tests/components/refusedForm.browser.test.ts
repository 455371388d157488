import { expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { button, openApp, says, tap } from '../app'
import RefusedForm from './RefusedForm.vue'
import { standIn } from './standIn'

standIn(RefusedForm)

const marked = () => document.querySelector<HTMLElement>('[data-wrong]')
const isInSight = () => {
  const { top, bottom } = marked()!.getBoundingClientRect()
  return top > 40 && bottom < innerHeight / 2
}

test('a refused form leads to the field that it speaks of, and marks it until that is touched', async () => {
  await openApp('/home/pages/newHome', 'provider')
  await tap('提交')
  await says('请填写联系人')
  await expect.element(page.getByLabelText('联系人：')).toHaveFocus()
  await userEvent.keyboard('李')
  expect(marked()).toBeNull()

  await tap('提交')
  await expect.poll(() => marked()?.textContent).toContain('地区')
  await page.getByRole('button', { name: /^地区/ }).click()
  await tap('提交')
  await expect.poll(() => marked()?.textContent).toContain('支付方式')
  await page.getByRole('radio', { name: '现金' }).click()

  // Of two prices the empty one is meant; the sheet that lies over it closes.
  await tap('付款')
  await tap('确认付款')
  await says('单价格式不正确')
  await expect.element(page.getByPlaceholder('请输入单价').last()).toHaveFocus()
  expect(isInSight()).toBe(true)
  await expect.element(button('确认付款')).not.toBeInTheDocument()
  await userEvent.keyboard('9')

  await tap('提交')
  await says('还有一项没有完成')
  await expect.element(page.getByLabelText('车牌号')).toHaveFocus()
})
