import { afterEach, expect, test, vi } from 'vitest'
import type { Change } from '@/common/records/action'
import { signAgreement } from '@/cloud/agreements/calls'
import { reportFitment } from '@/cloud/fitment/calls'
import { submitDetection } from '@/cloud/jointGuarantee/calls'
import { confirmReturn } from '@/cloud/returnGoods/calls'
import { addMember } from '@/cloud/staff/calls'
import { confirmBill } from '@/cloud/wallet/calls'
import { signYearlyAgreement } from '@/home/agreements/calls'
import { activateLithium } from '@/home/roleHome/calls'
import { changeSuperior } from '@/home/shopForm/calls'
import { reviewShop, savePapers } from '@/home/shopProfile/calls'
import { addLink, addSecondTier } from '@/home/shops/calls'
import { http } from '@/platform/http'

const { send } = http
afterEach(() => void (http.send = send))

const member = { userImgId: '', userName: '', userMobile: '', userSex: '', userStatus: '' } as const
const month = { month: '', status: '', search: '' }
const detection = { jointId: 1, jointType: '', jointPolicyOrderGoodsJson: '[]' } as const

test.each<[missing: string, changes: Change[]]>([
  [
    '登录已失效，请重新登录',
    [
      signYearlyAgreement('', '', true),
      activateLithium('', ''),
      changeSuperior(() => '7'),
      reviewShop('7', { type: '1' }, {}),
      savePapers(1, []),
      addLink('7', ''),
      addSecondTier('7'),
      submitDetection({}, detection, {}),
    ],
  ],
  [
    '没有服务商账号',
    [
      signAgreement({}),
      reportFitment({}, '', ''),
      confirmReturn(month, []),
      addMember(member),
      confirmBill({}, '', ''),
    ],
  ],
])('without an own id nothing goes out, and the user reads "%s"', async (missing, changes) => {
  http.send = vi.fn<typeof send>()
  for (const change of changes) await expect((async () => change.send())()).rejects.toThrow(missing)
  expect(http.send).not.toHaveBeenCalled()
})
