import { shallowRef } from 'vue'
import { usePage } from '@/app/page'
import { showToast } from '@/app/ui'
import { useAction } from '@/common/records/action'
import { defineHandOver } from '@/common/navigation/handOver'
import { useRecord } from '@/common/records/record'
import { createPallet, idsOf, readNewPalletCode } from './calls'
import { batteriesIn, endGathering, gatheredGroups } from './gathered'

/** The code under which the gathered batteries went out without an answer: another one would make a second pallet. */
const sentPalletCode = defineHandOver<string>('sentPalletCode', { kept: true })

/** The gathered batteries, the code that they are to get, and the creation of their pallet. */
export function useNewPallet() {
  const page = usePage()
  const action = useAction()

  // A copy: the list stays on the screen after the success has emptied it.
  const groups = shallowRef(gatheredGroups())
  page.onShow(() => (groups.value = gatheredGroups()))

  const code = useRecord(async () => sentPalletCode.get() ?? readNewPalletCode(), { reloadOnShow: true })

  function create() {
    const goodsTpNo = code.data.value
    if (!groups.value.length) return showToast('请选择旧电')
    if (!goodsTpNo)
      return action.read({
        overlay: '加载中',
        load: code.read,
        then: issued => showToast(issued ? '已获取托盘码，请再次确认' : '未获取到托盘码，请重试'),
      })
    return action.run({
      ...createPallet(goodsTpNo, idsOf(batteriesIn(gatheredGroups()))),
      ask: { title: '提示', text: '确认生成托盘码吗' },
      overlay: '提交中',
      leaves: true,
      before: async () => sentPalletCode.set(goodsTpNo),
      refused({ message }) {
        sentPalletCode.clear()
        showToast(message)
      },
      then() {
        sentPalletCode.clear()
        endGathering()
        showToast('托盘码生成成功', { mask: true })
        page.later(2000, () => page.replacePage('/recycle/pages/oldBatLibrary/addSucc', { dianchi: goodsTpNo }))
      },
    })
  }

  return { groups, code, running: action.running, create }
}
