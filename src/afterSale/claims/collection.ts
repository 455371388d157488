import { reactive } from 'vue'
import { usePage } from '@/app/page'
import { showToast } from '@/app/ui'
import { showProblem } from '@/common/forms/checks'
import { useAction } from '@/common/records/action'
import { useDraft } from '@/common/forms/draft'
import { isYes, photoIds } from '../parts/records'
import { keyed, newKey, useRows } from '../parts/rows'
import { reportCollection } from './calls'
import { claimChanged, useProvider } from './provider'
import {
  canCollect,
  isCollected,
  isReturned,
  type Answer,
  type ClaimProvider,
  type ClaimReply,
  type EnteredPart,
} from './records'
import { answerFields, blankPart, checksOf, lostCountOf, partsAtStart, partsOut } from './rules'

/** How the parts of a claim are collected: the receipt, the parts themselves, and for whom a manager reports it. */
export function useCollection(reply: ClaimReply, asManager: boolean) {
  const { qualityOrderMap: claim, canEdit } = reply
  const orderId = String(claim.orderId)
  const look = isCollected(claim)
  const { leaveTo } = usePage()

  const atStart = {
    photos: look || isReturned(claim) ? photoIds(claim.fileId) : [],
    provider: undefined as ClaimProvider | undefined,
    parts: keyed(partsAtStart(reply, asManager)),
  }
  // What was entered in one state is no answer to the next.
  const entered = look ? reactive(atStart) : useDraft(`state ${String(claim.orderStatus)}`, atStart)

  const provider = useProvider(claim, entered)
  const rows = useRows<EnteredPart>(() => entered.parts, blankPart)
  const action = useAction()

  function typeLostCount(part: EnteredPart, text: string) {
    const { count, problem } = lostCountOf(text, part.goodsCount)
    part.lostCount = count
    if (problem) showProblem(problem)
  }

  function typeCode(part: EnteredPart, text: string) {
    if (text.length >= 20) showToast('电池编码不超过20位')
    part.goodsBarcode = text.replace(/[^a-z\d]/gi, '')
  }

  function send(chosen?: ClaimProvider) {
    if (!rows.passes(part => checksOf(part, canEdit))) return
    const { photos, parts } = entered
    return action.run({
      ...reportCollection({ orderId, parts: partsOut(parts, canEdit), photos, canEdit: canEdit ?? '' }, chosen),
      overlay: '提交中',
      leaves: true,
      refused: ({ message }) => showToast(isYes(canEdit) && !asManager ? message : claimChanged),
      then() {
        showToast('提交成功')
        leaveTo(`/afterSale/pages/claim/${asManager ? 'spjjywjl' : 'index'}`, 1000)
      },
    })
  }

  /** @param missing brings the claim's own fields into view when one of them is empty */
  function submit(missing: () => unknown) {
    if (!entered.photos.length) {
      showToast('请上传回收收条')
      return missing()
    }
    return asManager ? provider.take(send, missing) : send()
  }

  return {
    claim,
    /** The claim is there to be read. */
    look,
    canSubmit: canCollect(claim),
    entered,
    provider,
    remove: rows.remove,
    failed: rows.failed,
    add: () => void entered.parts.unshift({ ...blankPart(), key: newKey() }),
    answer: (part: EnteredPart, inputs: Answer) =>
      void (part.inputs === inputs || Object.assign(part, answerFields(inputs))),
    typeLostCount,
    typeCode,
    submit,
    running: action.running,
  }
}
