/*
 * Holds the form on which the old parts of a claim are reported as collected. Receipt photos and
 * the named provider sit in one draft, the parts in another, and the screen changes both through
 * the returned functions. A submission checks the photos first, then settles the provider if a
 * manager reports, then checks the rows and sends. A refusal keeps the page and offers a refresh.
 */
import { computed, reactive } from 'vue'
import { usePage } from '@/app/page'
import { showToast } from '@/app/ui'
import { showProblem } from '@/common/forms/checks'
import { useAction } from '@/common/records/action'
import { useDraft } from '@/common/forms/draft'
import { isYes, photoIds } from '../parts/records'
import { keyed, newKey, useRows } from '../parts/rows'
import { reportCollection } from './calls'
import { claimChanged, useProvider, useRefresh } from './provider'
import {
  canCollect,
  isCollected,
  isReturned,
  type Answer,
  type ClaimProvider,
  type ClaimReply,
  type EnteredPart,
} from './records'
import { answerFields, blankPart, checksOf, listedParts, lostCountOf, partsAtStart, partsOut } from './rules'

/** How the parts of a claim are collected: the receipt, the parts themselves, and for whom a manager reports it. */
export function useCollection(reply: ClaimReply, asManager: boolean, reload: () => unknown) {
  const { qualityOrderMap: claim, canEdit } = reply
  const readOnly = isCollected(claim)
  const { leaveTo } = usePage()

  // The receipt stays, whatever becomes of the claim meanwhile.
  const receipt = useDraft('receipt', {
    photos: undefined as string[] | undefined,
    provider: undefined as ClaimProvider | undefined,
  })
  const stored = readOnly || isReturned(claim) ? photoIds(claim.fileId) : []
  // An emptied list counts as entered: `??` falls back to the stored photos only while none were
  // touched, so photos removed from a returned claim stay removed.
  const photos = computed(() => (readOnly ? stored : (receipt.photos ?? stored)))
  const listed = listedParts(reply)
  // What was entered in one state, or for one list, is no answer to the next.
  const atStart = { parts: keyed(partsAtStart(reply, asManager)) }
  // The draft's name carries the status and the digest of the list, so a claim that went from 921
  // to 925 begins afresh.
  const entered = readOnly ? reactive(atStart) : useDraft(`state ${String(claim.orderStatus)} ${listed}`, atStart)

  const provider = useProvider(claim, receipt)
  const rows = useRows<EnteredPart>(() => entered.parts, blankPart)
  const refresh = useRefresh(reload)
  const action = useAction()

  function typeLostCount(part: EnteredPart, text: string) {
    // With 3 parts, "2a" is kept as "2" and "5" becomes empty, each with a message; an empty count
    // fails the row check on sending.
    const { count, problem } = lostCountOf(text, part.goodsCount)
    part.lostCount = count
    if (problem) showToast(problem)
  }

  function typeCode(part: EnteredPart, text: string) {
    if (text.length >= 20) showToast('电池编码不超过20位')
    part.goodsBarcode = text.replace(/[^a-z\d]/gi, '')
  }

  function send(chosen?: ClaimProvider) {
    if (!rows.passes(part => checksOf(part, canEdit))) return
    const { orderId, orderStatus } = claim
    const parts = partsOut(entered.parts, canEdit)
    return action.run({
      ...reportCollection(
        { orderId, orderStatus, listed, parts, photos: photos.value, canEdit: canEdit ?? '' },
        chosen,
      ),
      overlay: '提交中',
      done: '提交成功',
      leaves: true,
      // The backend's own message shows only to a non-manager who enters the parts on the phone.
      refused: ({ message }) => refresh.refused(isYes(canEdit) && !asManager ? message : claimChanged),
      then: () => leaveTo(`/afterSale/pages/claim/${asManager ? 'spjjywjl' : 'index'}`, 1000),
    })
  }

  function submit() {
    if (!photos.value.length) return showProblem('请上传回收收条')
    // For a returned claim `take` may first look up the former provider, so `send` can run later.
    return asManager ? provider.take(send) : send()
  }

  return {
    claim,
    /** The claim is there to be read. */
    readOnly,
    canSubmit: canCollect(claim),
    receipt,
    photos,
    entered,
    provider,
    remove: rows.remove,
    failed: rows.failed,
    add: () => void entered.parts.unshift({ ...blankPart(), key: newKey() }),
    // Tapping the standing answer again must change nothing, or "是" would wipe a count already
    // typed.
    answer: (part: EnteredPart, inputs: Answer) =>
      void (part.inputs === inputs || Object.assign(part, answerFields(inputs))),
    typeLostCount,
    typeCode,
    actions: computed(() => [...refresh.actions.value, { text: '提交', run: submit }]),
    running: computed(() => action.running.value || provider.running.value),
  }
}
