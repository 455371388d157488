import { afterEach, expect, test, vi } from 'vitest'
import { assignProvider, reportCollection } from '@/afterSale/claims/calls'
import { jointWarranty } from '@/batteryPicture/application/kinds'
import { submitApplication } from '@/batteryPicture/application/submission'
import { enterCampaign } from '@/batteryPicture/campaign/calls'
import { enrolShop } from '@/campaigns/enrolment/calls'
import { redeemVoucher } from '@/campaigns/groupBuy/calls'
import { exchangePrizes } from '@/campaigns/marine/calls'
import { claimShare, openShare } from '@/campaigns/vouchers/calls'
import { awardPoints, challengeTier } from '@/citypk/contest/calls'
import { http } from '@/platform/http'
import { auditOrder, deleteOrder, submitTest, withdrawOrder } from '@/qualityBattery/orders/calls'
import { addActivity, changeActivity } from '@/youdian/coupons/calls'
import { formOf } from '@/youdian/coupons/activities'
import { auditProgrammeShop, fileProgrammeShop, saveProgrammeShop } from '@/youdian/programme/calls'
import { addEntry, answerEntry, changeEntry } from '@/youdian/statements/calls'
import { enrol } from '@/zbk/activity/calls'

const { send } = http
afterEach(() => void (http.send = send))

const photos = { carImgId: '', batteryImgId: '' }
const entry = { year: 2024, month: 1, amount: '', photos: '', video: '' }
const collection = { orderId: '1', listed: '', parts: [], photos: [], canEdit: '' }
const order = { orderNo: 'CD1' }

test.each<[area: string, missing: string, changes: { send(): unknown }[]]>([
  [
    'campaigns',
    '登录已失效，请重新登录',
    [
      enrolShop(),
      claimShare('1'),
      { send: openShare },
      exchangePrizes({ goods1: 1, goods2: 0 }, {}),
      redeemVoucher({ voucher: { json: { order_id: 1 } }, batteryCode: '', goods: {}, ...photos }, () => {}),
      enterCampaign('', ''),
      enrol(),
    ],
  ],
  ['city contest', '没有服务商账号', [challengeTier(2, { week: 1, weekday: 1 }, 0)]],
  ['quiz of the city contest', '没有积分账号', [awardPoints('101', 0)]],
  [
    'shop programme',
    '登录已失效，请重新登录',
    [
      saveProgrammeShop(1, { id: 1 }, () => ({})),
      fileProgrammeShop(2, {}),
      auditProgrammeShop(1, { id: 1 }, { ydStatus: 4, passes: true, remark: '' }),
      auditProgrammeShop(2, { id: 1 }, { ydStatus: 3, passes: true, remark: '', byShop: true }),
      addActivity(formOf()),
      changeActivity(1, formOf()),
      addEntry({ id: 1 }, entry),
      changeEntry({ id: 1 }, { id: 1 }, {}),
      answerEntry({ id: 1 }),
    ],
  ],
  [
    'certified shops, repairs and claims',
    '登录已失效，请重新登录',
    [
      submitApplication(
        { kind: jointWarranty, userId: '7', record: {}, warrantyAuthId: '' },
        { yearSignCount: '', imgUpload1: [], imgUpload2: [] },
      ),
      withdrawOrder(order),
      deleteOrder(order),
      submitTest(order, { lines: [] }),
      auditOrder(order, { lines: [], isRecovery: '' }),
      assignProvider(['1'], { servicerId: 1 }),
      reportCollection(collection, { servicerId: 1 }),
    ],
  ],
])('%s: without an own id nothing goes out, and the user reads "%s"', async (_, missing, changes) => {
  http.send = vi.fn<typeof send>()
  for (const change of changes) await expect((async () => change.send())()).rejects.toThrow(missing)
  expect(http.send).not.toHaveBeenCalled()
})
