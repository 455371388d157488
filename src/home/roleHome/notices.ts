import { shallowRef } from 'vue'
import { usePage } from '@/app/page'
import { dateFormat } from '@/common/appUtils'
import { sameCode } from '@/common/codes'
import { quietly } from '@/common/quietly'
import { sessionUser } from '@/common/session/current'
import { readClass, readNotices } from './calls'
import { saveCheckLbtk } from './clicks'
import type { Notice } from './records'

/** Its readers are counted. */
const countedNotice = '1146838507368448'

/** Today a year ago. */
function getGGTime() {
  const start = new Date()
  start.setFullYear(start.getFullYear() - 1)
  return {
    startTime: dateFormat('YYYY-MM-DD', start.getTime()) + ' 00:00:00',
    endTime: dateFormat('YYYY-MM-DD hh:mm:ss'),
  }
}

export const readsNotices = () => ['ZDS', 'FWS', 'YWJL'].includes(sessionUser()?.userType ?? '')

/** The notices that roll through the home. */
export function useNotices() {
  const { openPage } = usePage()
  const ggList = shallowRef<Notice[]>()

  async function getGGList() {
    if (readsNotices()) ggList.value = (await quietly(readNotices(getGGTime()))) ?? ggList.value
  }

  function toGGDetail({ infoId, infoTitle }: Notice) {
    if (sameCode(infoId, countedNotice)) saveCheckLbtk(infoTitle, 'notice')
    void quietly(readClass(infoId))
    openPage('/sfa/pages/note/systemNote/deatil', { infoId, infoType: 2 })
  }

  return { ggList, getGGList, toGGDetail }
}
