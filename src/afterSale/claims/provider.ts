import { computed, ref } from 'vue'
import { showToast } from '@/app/ui'
import { showProblem } from '@/common/forms/checks'
import { useAction } from '@/common/records/action'
import type { BarAction } from '@/components/bars/ActionBar.vue'
import { findProvider } from './calls'
import { isReturned, type Claim, type ClaimProvider } from './records'

export const claimChanged = '单据状态已变更，请刷新后重试'

/** After a refusal the claim can be read anew: a button beside "提交". */
export function useRefresh(reload: () => unknown) {
  const isOffered = ref(false)
  async function refresh() {
    await reload()
    isOffered.value = false
  }
  return {
    refused(text = claimChanged) {
      showToast(text, { duration: 3000 })
      isOffered.value = true
    },
    actions: computed<BarAction[]>(() => (isOffered.value ? [{ text: '刷新', look: 'plain', run: refresh }] : [])),
  }
}

/**
 * The provider that a manager names for a claim. A returned claim shows the name of its former one, whose record is
 * looked up once it is needed: a name alone is no choice.
 */
export function useProvider(claim: Claim, entered: { provider?: ClaimProvider }) {
  const choosing = ref(false)
  const lookUp = useAction()
  const formerName = (isReturned(claim) && claim.servicerName) || ''

  /** Goes on with the provider's record; without one it says so. */
  function take(then: (provider: ClaimProvider) => unknown) {
    const goOn = (provider?: ClaimProvider) => (provider ? then(provider) : showProblem('请选择服务商'))
    if (entered.provider || !formerName) return goOn(entered.provider)
    return lookUp.read({ load: () => findProvider(claim), overlay: '加载中', then: goOn })
  }

  return {
    choosing,
    name: computed(() => entered.provider?.servicerName ?? formerName),
    take,
    running: lookUp.running,
  }
}
