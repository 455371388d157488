import { shallowRef } from 'vue'
import { globalData } from '@/app/globalData'
import { openPage } from '@/app/stack'
import { dateFormat } from '@/common/appUtils'
import { requests } from '@/common/backend'
import { sameCode } from '@/common/codes'
import { askQuietly } from '@/common/quietly'
import { sessionUser } from '@/common/session/current'
import { saveCheckLbtk } from './clicks'

export interface Notice {
  infoId: string
  infoTitle: string
}

/** Its readers are counted. */
const countedNotice = '1146838507368448'

function reader() {
  const { userId, userType } = sessionUser() ?? {}
  return { userType, userRecordNo: userType === 'YWJL' ? userId : globalData.baseUserInfo?.userRecordNo }
}

/** Today a year ago. */
function getGGTime() {
  const start = new Date()
  start.setFullYear(start.getFullYear() - 1)
  return { startTime: dateFormat('YYYY-MM-DD', start.getTime()) + ' 00:00:00', endTime: dateFormat('time') }
}

export const readsNotices = () => ['ZDS', 'FWS', 'YWJL'].includes(sessionUser()?.userType ?? '')

/** The notices that roll through the home. */
export function useNotices() {
  const ggList = shallowRef<Notice[]>()

  async function getGGList() {
    if (!readsNotices()) return
    const reply = await askQuietly(
      requests.doGetSfa<{ code: number; body?: { list?: Notice[] } }>('/vlmMessage/getVlmCustomizeInfoList', {
        infoType: 2,
        ...reader(),
        page: 1,
        limit: 5,
        ...getGGTime(),
      }),
    )
    if (sameCode(reply?.data?.code, 0)) ggList.value = reply!.data.body?.list ?? []
  }

  function toGGDetail({ infoId, infoTitle }: Notice) {
    if (sameCode(infoId, countedNotice)) saveCheckLbtk(infoTitle, 'notice')
    void askQuietly(requests.doRequest('/vlmCustomizeInfoClassApp/readClass', { infoId, ...reader() }, 'GET'))
    openPage('/sfa/pages/note/systemNote/deatil', { infoId, infoType: 2 })
  }

  return { ggList, getGGList, toGGDetail }
}
