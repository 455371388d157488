/*
 * Keeps the draft of one batch, a channel and its lines, and turns it into a single stock change.
 * The channel comes back from the chooser page through a hand-over, while lines are edited in the
 * draft and the totals follow them. Submitting checks the channel, then the lines, then that there
 * is a line at all, before action.run takes over.
 */
import { computed, ref, toRef } from 'vue'
import { usePage } from '@/app/page'
import { showDialog } from '@/app/ui'
import { startAt } from '@/app/wayOut'
import { showProblem } from '@/common/forms/checks'
import { useAction } from '@/common/records/action'
import { useDraft } from '@/common/forms/draft'
import { useLostOrder } from '@/common/records/lostOrder'
import { collectorTab } from '@/common/session/parties'
import type { LineProblem } from '../orders/receipt'
import { paymentQuestion } from '../payment/question'
import { chosenParty, partyIsNew } from '../units/handOvers'
import type { RecyclerChoice } from '../units/units'
import { takeBatchIn } from './calls'
import { emptyLine, linesProblem, totalsOf, type IntakeLine } from './lines'

export const noChannel = '请选择回收渠道'

/** A batch from one channel: its lines, the newest first, and sending them. */
export function useBatchIntake() {
  const { openPage, replacePage, onShow } = usePage()
  const action = useAction()
  const lost = useLostOrder('stock')
  const draft = useDraft('batch', { channel: undefined as RecyclerChoice | undefined, list: [] as IntakeLine[] })

  // Other forms leave their party under the same key: only a fresh choice counts.
  function takeChoice() {
    if (partyIsNew.take()) draft.channel = chosenParty.get()
  }
  // Run at setup as well as on each show, so a choice that is already waiting is not missed.
  takeChoice()
  onShow(takeChoice)

  const totals = computed(() => totalsOf(draft.list))
  /** The line that failed the last check; a new record each time, so that the list can scroll to it again. */
  const failed = ref<LineProblem>()

  function addLine() {
    // The newest line stands first and holds the highest id, so adding one to it stays unique: 3,
    // 2, 1 gets 4 in front, also after 2 was removed.
    draft.list.unshift(emptyLine((draft.list[0]?.id ?? 0) + 1))
    failed.value = undefined
  }

  async function removeLine(line: IntakeLine) {
    if (!(await showDialog('确定删除此条数据吗？'))) return
    // Matches by object identity, so the caller must pass the line taken from the list, not a
    // copy.
    draft.list = draft.list.filter(other => other !== line)
    failed.value = undefined
  }

  function submit() {
    if (!draft.channel) return showProblem(noChannel)
    // Assigned even when nothing is wrong, which clears the mark of an earlier attempt.
    failed.value = linesProblem(draft.list)
    if (failed.value) return showProblem(failed.value.message)
    if (!draft.list.length) return showProblem('请先录入废旧电池信息')
    return action.run({
      ...takeBatchIn(draft.channel, draft.list),
      ask: paymentQuestion(totals.value.allWeight, { total: totals.value.allPrice }),
      overlay: '提交中',
      done: '提交成功',
      leaves: true,
      // The backend's figures win; a missing, empty or zero one falls back to the total computed
      // here. The time has no such substitute and may be undefined.
      then: result =>
        replacePage('/recycle/pages/batchRecovery/submitSuccess', {
          totalWeigth: result?.totalWeigth || totals.value.allWeight.toString(),
          totalPrice: result?.totalPrice || totals.value.allPrice.toString(),
          addTime: result?.addTime,
        }),
    })
  }

  return {
    channel: toRef(draft, 'channel'),
    list: computed(() => draft.list),
    totals,
    failed,
    lost,
    running: action.running,
    addLine,
    removeLine,
    submit,
    chooseChannel: () => openPage('/recycle/pages/batchRecovery/chooseRecyclers', { picknew: true }),
    cancel: () => startAt(collectorTab),
  }
}
