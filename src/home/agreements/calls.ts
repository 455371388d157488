import { globalData } from '@/app/globalData'
import { isUnknown, type Change } from '@/common/records/action'
import { requests } from '@/common/requests/backend'
import { isOneOf } from '@/common/values/codes'
import { readMaster } from '@/common/trade/masterRecord'
import { sessionUser } from '@/common/session/current'

/** Not signed yet, or refused by the review. */
const isOpen = (isSign: unknown) => isOneOf(isSign, -1, 2)

/** The keys of the signatures that were tried since the app started. */
const tried = new Set<string>()

/**
 * The master record tells that the agreement is signed, but not with which entries. So it proves a signature only when
 * the agreement was open before and no other signature is unanswered.
 */
export function saveSgin(record_name: string, area_name: string): Change {
  const userId = sessionUser()?.userId
  const fields = { user_id: userId, area_id: 0, area_name, record_name, audit_status: 0 }
  const send = () => requests.doPostRecycle('appUserService/saveSgin', fields)
  const key = `saveSgin ${JSON.stringify(fields)}`
  tried.add(key)
  if (!isOpen(globalData.baseUserInfo?.isSign) || [...tried].some(other => other !== key && isUnknown(other)))
    return { send, maybeDone: '网络异常，协议可能已提交，请稍后到首页查看' }

  async function isDone() {
    const isSign = String((await readMaster(userId))?.isSign ?? '')
    return isSign !== '' && !isOpen(isSign)
  }
  return { key, send, isDone }
}
