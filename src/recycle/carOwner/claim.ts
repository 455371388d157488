import { computed, ref, watch } from 'vue'
import { showToast } from '@/app/ui'
import { showRefusal, useAction } from '@/common/records/action'
import { sameCode } from '@/common/values/codes'
import { usePolling } from '@/common/records/polling'
import { quietly } from '@/common/requests/quietly'
import { useRecord } from '@/common/records/record'
import { accepted, payloadOf } from '@/common/requests/reply'
import { getLoginCode } from '@/platform/chatLogin'
import { claimStatus, payClaim, readClaim, type ClaimState } from './calls'
import { getOpenId } from '@/common/session/calls'
import { outIdIn } from './rules'

const stateTexts: Record<string, string> = { [claimStatus.paid]: '已收款', [claimStatus.cancelled]: '订单已取消' }

/** The car owner's WeChat open id; empty where there is none to be had. Throws when the read was lost. */
async function askOpenId() {
  const code = await getLoginCode()
  if (!code) return ''
  const reply = await getOpenId(code)
  if (accepted(reply)) return payloadOf(reply)?.openid || ''
  showRefusal(reply)
  return ''
}

/** A car owner's claim of a purchase's money. The screen follows the payment record. */
export function useClaim(scene = '') {
  const outId = outIdIn(scene)
  const atLoad = quietly(askOpenId())
  // Without the id no claim can be paid, so one bad moment at load must not be final.
  const readOpenId = async () => (await atLoad) || askOpenId()
  const record = useRecord<ClaimState>(async () => (scene ? readClaim(outId) : {}))

  // Past the record's own reload, which would flash its spinner and tell every lost read.
  const polling = async () => void (record.data.value = (await readClaim(outId)) ?? record.data.value)
  if (scene)
    usePolling(polling, 1000, ({ message }) => {
      const isOnScreen = record.state.value === 'refused' && record.problem.value === message
      if (!isOnScreen) showToast(message)
    })

  const status = computed(() => record.data.value?.order_status)
  const text = ref('')
  watch(status, now => (text.value = stateTexts[String(now)] ?? text.value))

  const action = useAction()
  /** The money is on its way, however long the record takes to say so. */
  const isClaimed = ref(false)
  const claim = () =>
    action.run({
      ...payClaim(outId, readOpenId),
      overlay: '领取中',
      done: '领取成功',
      then: () => void (isClaimed.value = true),
    })

  return {
    record,
    price: computed(() => record.data.value?.amount),
    isClaimable: computed(() => !scene || sameCode(status.value, claimStatus.open)),
    text,
    claim,
    claiming: computed(() => action.running.value || isClaimed.value),
  }
}
