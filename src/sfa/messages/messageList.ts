import { usePage } from '@/app/page'
import { showToast } from '@/app/ui'
import { useKeptValue } from '@/common/forms/draft'
import { useAction } from '@/common/records/action'
import { isSet, sameCode } from '@/common/values/codes'
import { usePagedList } from '@/common/records/pagedList'
import { askQuietly } from '@/common/requests/quietly'
import { JobRefusal } from '@/common/session/linkTargets'
import { markMessageRead, readMessages, type MessageLogEntry } from './calls'
import { follow, linkOf } from './links'

/** The messages of one category, and the way from each to its record. */
export function useMessageList(infoType: string | undefined) {
  const { openPage } = usePage()
  const action = useAction()
  const keyword = useKeptValue('search', '')
  const list = usePagedList({
    filters: { infoType, keyName: keyword },
    load: readMessages,
    reloadOnShow: true,
  })

  /** The list may have been read anew while the mark was on its way. */
  function clearDot({ msgLogId }: MessageLogEntry) {
    list.rows.value = list.rows.value.map(row =>
      sameCode(row.msgLogId, msgLogId) ? { ...row, msgMiniappReadFlag: 1 } : row,
    )
  }

  async function markRead(message: MessageLogEntry) {
    if (isSet(message.msgMiniappReadFlag)) return
    if (await askQuietly(markMessageRead(message.msgLogId))) clearDot(message)
  }

  function open(message: MessageLogEntry) {
    void action.read({
      load: () => follow(linkOf(message)),
      overlay: '加载中',
      then({ goal, isRead }) {
        if (goal) openPage(...goal)
        if (isRead) void markRead(message)
      },
      refused(refusal) {
        showToast(refusal.message)
        if (!(refusal instanceof JobRefusal)) return
        void markRead(message)
        clearDot(message)
      },
    })
  }

  return { keyword, list, open }
}
