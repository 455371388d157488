import { computed } from 'vue'
import { useAction } from '@/common/records/action'
import { passes } from '@/common/forms/checks'
import { useKept } from '@/common/forms/draft'
import { isSet } from '@/common/values/codes'
import { exact } from '@/common/values/numbers'
import { useRecord } from '@/common/records/record'
import type { CountChange } from '@/sfa/cart/cart'
import { exchangePrizes, readShopFigures } from './calls'
import { costOf, tooFew, type PrizeCounts } from './prizes'

/** A shop's choice of prizes for the batteries that it has not exchanged yet. */
export function useMarineExchange() {
  const figures = useRecord(readShopFigures)
  const counts = useKept<PrizeCounts>('prizes', { goods1: 0, goods2: 0 })
  const action = useAction(figures.reload)
  /** When a typed count was refused. The tap that ended the typing must not exchange the rest: a shop exchanges once. */
  let refusedAt = 0
  const unredeemed = () => exact(figures.data.value?.wdjNum)

  function choose(field: keyof PrizeCounts, count: number, how: CountChange) {
    const isMore = count > counts[field]
    const isPossible = !isMore || passes([[unredeemed().lt(costOf({ ...counts, [field]: count })), tooFew]])
    if (!isPossible && how === 'step') return
    counts[field] = isPossible ? count : 0
    refusedAt = isPossible ? 0 : Date.now()
  }

  async function exchange() {
    if (Date.now() - refusedAt < 500) return
    const chosen = { ...counts }
    const cost = costOf(chosen)
    const isPossible = passes([
      [!cost, '请选择兑换商品'],
      // Fewer than when the prizes were chosen.
      [unredeemed().lt(cost), tooFew],
    ])
    if (!isPossible) return
    await action.run({
      ...exchangePrizes(chosen, figures.data.value ?? {}),
      ask: unredeemed().gt(cost) ? '有未兑奖船用电池，请一次全部兑完成' : undefined,
      overlay: '提交中',
      done: '兑换成功',
      async then() {
        Object.assign(counts, { goods1: 0, goods2: 0 })
        // The button stays shut also when the read is lost.
        figures.data.value = { ...figures.data.value, djNum: cost }
        await figures.read()
      },
    })
  }

  return { figures, counts, choose, exchange, isExchanged: computed(() => isSet(figures.data.value?.djNum)), action }
}
