import { computed } from 'vue'
import { usePage } from '@/app/page'
import { showToast } from '@/app/ui'
import { useAction } from '@/common/records/action'
import { useRecord } from '@/common/records/record'
import { publishPrices, readPricesToPublish } from './calls'
import { usePriceEditor } from './editor'
import type { PriceEditRow, PriceKind } from './editRows'

/** The publishing page: a save puts the tab's list in force, and the day's first one the other list too. */
export function usePublishing() {
  const { page, leaveTo } = usePage()
  const record = useRecord(readPricesToPublish)
  const editor = usePriceEditor(() => record.data.value?.rows)
  const action = useAction()

  function end(message: string) {
    showToast(message)
    leaveTo('/recycle/pages/batterRecycle/modifyRuleTWJL', 1500)
  }

  const publishing = (kind: PriceKind, rows: PriceEditRow[]) => ({
    ...publishPrices(kind, rows),
    overlay: '提交中',
    then: () => editor.markSaved(kind, rows),
  })

  async function saveModify() {
    const kind = editor.userType.value
    const other = kind === '1' ? '2' : '1'
    const rows = editor.checkedRows()
    if (!rows || !(await action.run(publishing(kind, rows)))) return

    if (record.data.value?.nosub && !editor.isSaved(other)) {
      editor.picktab(other)
      const carried = editor.carriedRows()
      const isDone =
        carried &&
        (await action.run({
          ...publishing(other, carried),
          // The page stays: a fresh load would no longer bring the previous day's list.
          maybeDone: `网络异常，${other === '1' ? '二批' : '终端'}回收价格可能尚未生效，请再次保存`,
          refused: ({ message }) => end(message),
        }))
      if (!isDone) return
    }
    end('修改成功')
  }

  return { record, editor, saveModify, busy: computed(() => action.running.value || Boolean(page.finished)) }
}
