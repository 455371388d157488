import { shallowRef } from 'vue'
import { globalData } from '@/app/globalData'
import { usePage } from '@/app/page'
import { sameCode } from '@/common/values/codes'
import { quietly } from '@/common/requests/quietly'
import { sessionUser } from '@/common/session/current'
import { readClass, readNotices, type NoticeInfo } from '@/sfa/messages/calls'
import { saveCheckLbtk } from './clicks'

/** Its readers are counted. */
const countedNotice = '1146838507368448'

export const readsNotices = () => ['ZDS', 'FWS', 'YWJL'].includes(sessionUser()?.userType ?? '')

/** The notices that roll through the home. */
export function useNotices() {
  const { openPage } = usePage()
  const ggList = shallowRef<NoticeInfo[]>()

  async function getGGList() {
    // The home reads a missing master record itself, and asks again once it has come.
    if (!globalData.baseUserInfo && sessionUser()?.userType !== 'YWJL') return
    if (readsNotices()) ggList.value = (await quietly(readNotices(2, 1, 5)))?.rows ?? ggList.value
  }

  function toGGDetail({ infoId, infoTitle }: NoticeInfo) {
    if (sameCode(infoId, countedNotice)) saveCheckLbtk(infoTitle, 'notice')
    void quietly(readClass(infoId))
    openPage('/sfa/pages/note/systemNote/deatil', { infoId, infoType: 2 })
  }

  return { ggList, getGGList, toGGDetail }
}
