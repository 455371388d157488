/*
 * Follows a shop through the programme across several accounts: the provider files it, the shop
 * confirms, its manager clocks in on a visit, manager and chief approve, and the attendance
 * account finds the clock-in. One practice object is handed to every enter call, so each account
 * meets what the earlier ones left behind. The steps therefore depend on their order, and a
 * failure early on stops the rest.
 */
import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { startPractice } from '../../practice'
import { choose, leaveOutPauses, says, tap } from '../app'
import { enter, roleHome, useCamera } from './road'

leaveOutPauses()

// Called at the top level because it registers hooks for the whole run. The function it returns is
// needed just where several photos follow each other.
useCamera()

const field = (hint: string) => page.getByPlaceholder(hint, { exact: true }).first()
const group = (name: string) => page.getByRole('group', { name })
const open = (text: string) => page.getByText(text, { exact: true }).last().click()

async function fillFiling(name: string) {
  await field('请输入优店名称').fill(name)
  await field('请输入优店对应【Velmora】编码').fill('V100151')
  // The click takes the focus out of the code field. The address is awaited before the form is
  // filled further.
  await field('请输入优店名称').click()
  await says('江岸区后湖大道 288 号')
  const choices = { 优店类型: '新经销商', 布局计划: '非主城区', 是否提前做统一门头: '是' }
  for (const [row, option] of Object.entries(choices)) await choose(row, option)
  const texts = {
    请输入优店负责人: '胡明亮',
    请输入联系电话: '13900000701',
    请输入年销售额: '85.56',
    请输入库存只数: '120',
    '请输入,最多300字': '附近没有专营门店',
    '需要填写区-街道，支持填写多个街道': '江岸区-后湖街',
    请输入门店面积: '86',
    门店人员配置: '4',
  }
  for (const [hint, text] of Object.entries(texts)) await field(hint).fill(text)
  const figures = { '计划签约年销售额（万）': '120', '2轮电动车：': '2', '4轮货车：': '0' }
  for (const [label, text] of Object.entries(figures)) await page.getByLabelText(label).fill(text)
  await page.getByRole('button', { name: '计划建店完成时间' }).click()
  await tap('确定')
  const chips = {
    当前销售友商品牌: '恒能',
    经营品牌: 'Karsto',
    经营品类: '电池',
    服务目标客户: '批发客户',
    门店办公设备配置: '无配置',
    门店售后设备: '充电机',
  }
  for (const [row, chip] of Object.entries(chips)) await group(row).getByRole('button', { name: chip }).click()
  // The delete button appears once a film is in place. Waiting for it keeps the second upload, and
  // later the submission, from starting too early.
  for (const film of ['建店前门店及周边环境视频', '店内现有库存产品视频']) {
    await group(film).getByRole('button', { name: '上传视频' }).click()
    await expect.element(group(film).getByRole('button', { name: '删除视频' })).toBeVisible()
  }
}

test('a shop is filed for the programme, and its manager clocks in on a visit before deciding', async () => {
  const practice = startPractice()
  const name = '后湖二店Karsto优店'
  await enter('provider', practice, roleHome)
  await open('终端商')
  await open('二代优店')
  await page.getByText('优店备档验收').click()
  await tap('建店备档申请')
  await fillFiling(name)
  await tap('提交审核')
  await says('保存成功')

  await enter('youdian', practice, roleHome)
  await tap('去确认')
  await says('二代优店备档信息确认')
  await tap('确认')
  await says('操作成功')

  await enter('manager', practice)
  await open('我的')
  await open('考勤打卡')
  // It is reminded of two days without a clock-in.
  await tap('取消')
  await tap('打卡')
  await tap('重新录入人脸')
  await tap('重新拍照上传')
  await tap('完成')
  await says('上传成功')

  // Without a page, enter leads to the first page of the role, away from the clock-in page. So far
  // the face has been uploaded; the clock-in itself is reported after the photo at the customer's.
  await enter('manager', practice)
  await open('拜访记录')
  await tap('新增拜访')
  await open('非Velmora客户')
  await page.getByPlaceholder('关键字查询客户').fill('汉口北')
  await tap('搜索')
  await page.getByText('汉口北汽配批发').click()
  await tap('到店拍照签到')
  await says('考勤打卡成功')

  // Both take the same steps on the same shop, the manager first. The chief's turn also shows that
  // the manager's approval has not ended the procedure.
  for (const account of ['manager', 'chief']) {
    await enter(account, practice)
    await page.getByText('二代优店管理', { exact: true }).first().click()
    await page.getByText(name).click()
    await tap('审核通过')
    await says('操作成功')
  }

  await enter('attendance', practice)
  await open('考勤记录')
  // The name is that of the manager who made the visit, so the record found here comes from the
  // photo taken there.
  await page.getByPlaceholder('输入名称').fill('周文涛')
  await tap('搜索')
  await page.getByRole('button', { name: /周文涛/ }).click()
  await says('范围内')
  await says('湖北省武汉市江岸区黄浦大街11号')
})
