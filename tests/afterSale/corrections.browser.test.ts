import { afterAll, beforeAll, expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { sampleClaims } from '../../practice/afterSale/claims'
import { sampleJoint } from '../../practice/afterSale/joint'
import { sampleMatching } from '../../practice/afterSale/orders'
import { addPhoto, button, chooseFiles, correctAfterLostAnswer, openApp, photo, says, tap } from '../app'

let stopChoosing = () => {}
beforeAll(async () => void (stopChoosing = chooseFiles(await photo())))
afterAll(() => stopChoosing())

const region = (name: string) => page.getByRole('region', { name })

async function pick(place: string, row: string, option: string) {
  await region(place).getByRole('button', { name: row }).click()
  await page.getByRole('dialog').getByRole('button', { name: option, exact: true }).click()
}

/** The first submission has arrived, and nobody knows it: what is corrected then must not pass for done. */
test.each([
  {
    what: 'how many parts of a claim were lost',
    on: `/afterSale/pages/claim/spjjxq?id=${sampleClaims.assigned}`,
    change: 'oem myCompanyConnect/submitQualityOldPayForMap',
    read: 'oem myCompanyConnect/queryQualityOldPayForGoods',
    async enter() {
      await addPhoto(page.getByRole('group', { name: '回收收条' }))
      await pick('电池1', '旧件是否丢失', '是')
      await region('电池1').getByLabelText('丢失数量').fill('1')
      await addPhoto(region('电池1').getByRole('group', { name: '丢失凭证' }))
      await pick('电池2', '旧件是否丢失', '否')
    },
    correct: () => region('电池1').getByLabelText('丢失数量').fill('2'),
    told: '单据状态已变更，请刷新后重试',
  },
  {
    what: 'when a matching order was done',
    on: `/afterSale/pages/afterSaleList/orderDetailsXXH?orderId=${sampleMatching.smallReturned}`,
    change: 'oem myCompanyConnect/submitQualityOrderMap',
    read: 'oem myCompanyConnect/queryQualityOrderInfoAndDetail',
    enter: () => says(/^审核不通过原因：/),
    async correct() {
      await tap('实际完成时间')
      await page.getByRole('dialog').getByText('2025', { exact: true }).click()
      await tap('确定')
    },
    told: '记录已有变化，请核对',
  },
  {
    what: 'what was measured under the joint warranty',
    on: `/cloud/pages/joint-guarantee/detection?jointNo=${sampleJoint.ofShop}`,
    as: 'shop',
    change: 'sfa jointPolicy/checkJointPolicyOrder',
    read: 'sfa jointPolicy/getJointPolicyOrderInfo',
    async enter() {
      await region('电池信息1').getByPlaceholder('请输入电压').fill('12.46')
      await region('电池信息1').getByPlaceholder('请输入电导').fill('540')
      await pick('电池信息1', '检测结果', '电池良好')
      await pick('电池信息1', '是否更换', '否')
      await addPhoto(region('电池信息1'))
    },
    correct: () => region('电池信息1').getByPlaceholder('请输入电压').fill('10.46'),
    told: '记录已有变化，请核对',
  },
])('$what is corrected after a lost answer', async ({ on, as = 'provider', change, read, enter, correct, told }) => {
  const practice = await openApp(on, as)
  await enter()
  const send = () => tap('提交')
  await correctAfterLostAnswer(practice, [change, read], send, correct)
  await says(told)
  expect(practice.sent(change)).toHaveLength(1)
})

test('a test that was saved unnoticed is submitted once, though that answer is lost too', async () => {
  const [save, submit] = ['sfa jointPolicy/saveJointPolicyOrder%20', 'sfa jointPolicy/checkJointPolicyOrder']
  const read = 'sfa jointPolicy/getJointPolicyOrderInfo'
  const practice = await openApp(`/cloud/pages/joint-guarantee/detection?jointNo=${sampleJoint.ofShop}`, 'shop')
  await region('电池信息1').getByPlaceholder('请输入电压').fill('12.46')
  await region('电池信息1').getByPlaceholder('请输入电导').fill('540')
  await pick('电池信息1', '检测结果', '电池良好')
  await pick('电池信息1', '是否更换', '否')
  await addPhoto(region('电池信息1'))
  practice.loseAnswer(save, read)
  await tap('保存')
  await says('网络异常')
  practice.restore()
  practice.loseAnswer(submit)
  await tap('提交')
  await says('提交成功')
  await expect.element(button('提交')).not.toBeInTheDocument()
})
