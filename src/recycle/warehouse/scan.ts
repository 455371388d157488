import { showToast } from '@/app/ui'
import type { Action } from '@/common/records/action'
import { sameCode } from '@/common/values/codes'
import { scanCode } from '@/platform/scanner'
import { companyId } from '@/common/session/recyclingAccount'
import { readGoodsByCode } from './calls'
import type { GoodsRecord } from './goods'

/**
 * Scans a battery of the user's own stock. Gives nothing when the scan was cancelled, or after telling why the code
 * won't do. `onCode` runs as soon as a code is read.
 */
export async function scanOwnBattery(action: Action, onCode?: () => void) {
  const scan = await scanCode()
  if (!scan) return
  onCode?.()
  let own: GoodsRecord | undefined
  await action.read({
    overlay: '加载中',
    load: () => readGoodsByCode(scan.text),
    then(goods) {
      if (sameCode(goods?.goodsRecordId, companyId())) own = goods
      else showToast('电池库未查询到此条码')
    },
  })
  return own
}
