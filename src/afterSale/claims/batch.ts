import { computed, ref, shallowRef } from 'vue'
import { showDialog, showToast } from '@/app/ui'
import { useAction } from '@/common/records/action'
import { sameCode } from '@/common/values/codes'
import { assignProvider, readClaim } from './calls'
import { claimChanged } from './provider'
import type { Claim, ClaimProvider } from './records'

/**
 * Several claims of one station that go to one provider.
 *
 * @param reload reads the list anew
 */
export function useBatch(rows: () => Claim[], reload: () => unknown) {
  const ids = shallowRef<string[]>([])
  const has = ({ orderId }: Claim) => ids.value.includes(String(orderId))
  /** In the order in which they were picked; only those that are listed count. */
  const picked = computed(() => ids.value.flatMap(id => rows().find(({ orderId }) => sameCode(orderId, id)) ?? []))

  /** Beside those that are picked it can't be: a provider serves one station. */
  const isElsewhere = ({ stationName }: Claim) => picked.value.some(claim => claim.stationName !== stationName)

  function pick(claim: Claim, on: boolean) {
    const others = ids.value.filter(id => !sameCode(id, claim.orderId))
    ids.value = on ? [...others, String(claim.orderId)] : others
  }

  const choosing = ref(false)
  const stationId = ref<string | number>()
  const action = useAction()

  const tellStation = () => showDialog({ title: '提示', text: '请选择相同服务站' })

  /** The rows of the list don't tell the station's id: the first claim does. */
  async function chooseProvider() {
    const [first] = picked.value
    if (!first) return tellStation()
    return action.read({
      load: () => readClaim(String(first.orderId)),
      overlay: '加载中',
      then(reply) {
        stationId.value = reply?.qualityOrderMap.stationId
        if (stationId.value) choosing.value = true
        else showToast('未查询到服务站')
      },
    })
  }

  function assign(provider: ClaimProvider) {
    // The list has come anew behind the wheel, as after a phone call: nothing is picked any more.
    if (!picked.value.length) return tellStation()
    // The wheel stays until its answer has come, and after it: a refused batch can go to another provider.
    choosing.value = true
    return action.run({
      ...assignProvider(
        picked.value.map(({ orderId }) => String(orderId)),
        provider,
      ),
      overlay: '提交中',
      done: '提交成功',
      leaves: 3000,
      refused: () => showToast(claimChanged),
      changed() {
        choosing.value = false
        return reload()
      },
    })
  }

  return {
    has,
    isElsewhere,
    pick,
    clear: () => void (ids.value = []),
    choosing,
    stationId,
    chooseProvider,
    assign,
    running: action.running,
  }
}
