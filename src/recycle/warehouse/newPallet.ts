import { shallowRef } from 'vue'
import { usePage } from '@/app/page'
import { showToast } from '@/app/ui'
import { useAction } from '@/common/records/action'
import { defineHandOver } from '@/common/navigation/handOver'
import { useRecord } from '@/common/records/record'
import { Changed } from '@/common/records/recordChange'
import { createPallet, idsOf, readNewPalletCode } from './calls'
import { batteriesIn, endGathering, gatheredGroups } from './gathered'

/** What went out without an answer: under another code it would make a second pallet. */
const sentPallet = defineHandOver<{ code: string; ids: string[] }>('sentPallet', { kept: true })

const gatheredIds = () => idsOf(batteriesIn(gatheredGroups()))

/** The code of that try, unless all of its batteries have given way to others, which need a pallet of their own. */
function triedCode() {
  const { code, ids = [] } = sentPallet.get() ?? {}
  return gatheredIds().some(id => ids.includes(id)) ? code : undefined
}

/** The gathered batteries, the code that they are to get, and the creation of their pallet. */
export function useNewPallet() {
  const page = usePage()
  const action = useAction()

  // A copy: the list stays on the screen after the success has emptied it.
  const groups = shallowRef(gatheredGroups())
  page.onShow(() => {
    groups.value = gatheredGroups()
    // Should the new code not come, the former pallet must not get these batteries in place of its own.
    if (!triedCode() && code.data.value === sentPallet.get()?.code) code.data.value = undefined
  })

  const code = useRecord(async () => triedCode() ?? readNewPalletCode(), { reloadOnShow: true })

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
      ...createPallet(goodsTpNo, gatheredIds()),
      ask: { title: '提示', text: '确认生成托盘码吗' },
      overlay: '提交中',
      leaves: true,
      before: async () => sentPallet.set({ code: goodsTpNo, ids: gatheredIds() }),
      refused(refusal) {
        // A pallet that has changed is there.
        if (!(refusal instanceof Changed)) sentPallet.clear()
        showToast(refusal.message)
      },
      then() {
        sentPallet.clear()
        endGathering()
        showToast('托盘码生成成功', { mask: true })
        page.later(2000, () => page.replacePage('/recycle/pages/oldBatLibrary/addSucc', { dianchi: goodsTpNo }))
      },
    })
  }

  return { groups, code, running: action.running, create }
}
