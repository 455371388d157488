import { globalData } from '@/app/globalData'
import { requests } from '@/common/requests/backend'
import { sameCode } from '@/common/values/codes'
import { dataOf } from '@/common/requests/reply'
import { storage } from '@/platform/storage'
import { companyId } from '@/common/session/recyclingAccount'
import { readPriceList } from '@/common/trade/priceList'

/** What old batteries fetch today in a sale channel; in any other than these two, the prices of all. */
export const readRecyclingPrices = (channel?: string) =>
  readPriceList({
    queryType: sameCode(globalData.loginReply?.userIsVlm, 2) ? '3' : '2',
    recordId: companyId(),
    gpUserType: { PF: 1, LS: 2 }[channel ?? ''] ?? 0,
    gpEffectiveStatus: 1,
  })

export async function readManagerMobile() {
  const fields = { streetId: storage.getText('streetId') }
  return dataOf(await requests.sfa<{ managerMobile?: string }>('manager/queryManagerInfo', fields))?.managerMobile
}
