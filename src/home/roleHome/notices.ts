import { shallowRef } from 'vue'
import { globalData } from '@/app/globalData'
import { usePage } from '@/app/page'
import { sameCode } from '@/common/values/codes'
import { quietly } from '@/common/requests/quietly'
import { sessionUser } from '@/common/session/current'
import { countReader, readNotices, type Notice } from '@/sfa/messages/calls'
import { countPictureTap } from './clicks'

/** Its readers are counted. */
const countedNotice = '1146838507368448'

export const readsNotices = () => ['ZDS', 'FWS', 'YWJL'].includes(sessionUser()?.userType ?? '')

/** The notices that roll through the home. */
export function useNotices() {
  const { openPage } = usePage()
  const notices = shallowRef<Notice[]>()

  async function loadNotices() {
    // The home reads a missing master record itself, and asks again once it has come.
    if (!globalData.masterRecord && sessionUser()?.userType !== 'YWJL') return
    if (readsNotices()) notices.value = (await quietly(readNotices(2, 1, 5)))?.rows ?? notices.value
  }

  function openNotice({ infoId, infoTitle }: Notice) {
    if (sameCode(infoId, countedNotice)) countPictureTap(infoTitle, 'notice')
    void quietly(countReader(infoId))
    openPage('/sfa/pages/note/systemNote/deatil', { infoId, infoType: 2 })
  }

  return { notices, loadNotices, openNotice }
}
