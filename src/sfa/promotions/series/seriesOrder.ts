import { computed, watch } from 'vue'
import { usePage } from '@/app/page'
import { usePurchase } from '@/common/trade/purchase'
import { passes } from '@/common/forms/checks'
import { useDraft } from '@/common/forms/draft'
import { exact, fixed, sum } from '@/common/values/numbers'
import { usePagedList } from '@/common/records/pagedList'
import { seriesLines } from '@/sfa/confirm/handOvers'
import { readSeriesGoods, type SeriesGoods } from './calls'

/** The purchase of the V7 series. It has no server cart: the counts stay on the phone until they are handed on. */
export function useSeriesOrder() {
  usePurchase()
  const { openPage } = usePage()
  const draft = useDraft('order', { counts: {} as Record<string, number>, handedOn: false })
  const startAnew = () => void Object.assign(draft, { counts: {}, handedOn: false })

  const list = usePagedList({
    whole: true,
    async load(): Promise<(SeriesGoods & { key: string })[]> {
      const seen = new Map<string, number>()
      // A reply may repeat an id, and each row has its own count, wherever it stands by now.
      return (await readSeriesGoods()).map(goods => {
        const id = String(goods.actGoodsId)
        seen.set(id, (seen.get(id) ?? 0) + 1)
        return { ...goods, key: `${id} ${seen.get(id)}` }
      })
    },
    idOf: row => row.key,
  })
  /** Pulling down starts at 0. What the list reads by itself, as when the network is back, leaves the counts. */
  async function restartKeepingRows(): Promise<undefined> {
    const hadRows = list.rows.value.length > 0
    await list.restartKeepingRows()
    if (hadRows && !list.missed.value) startAnew()
  }

  // The confirm page empties the hand-over once the order stands; after a slow answer this page may show by then.
  watch(seriesLines.get, lines => draft.handedOn && !lines?.length && startAnew(), { immediate: true })

  const chosen = computed(() =>
    list.rows.value.flatMap(row => (draft.counts[row.key] ? { ...row, goodsCount: draft.counts[row.key] } : [])),
  )
  const total = computed(() => chosen.value.reduce((pieces, row) => pieces + row.goodsCount, 0))
  const amount = computed(() => fixed(sum(...chosen.value.map(row => exact(row.zdsPrice).times(row.goodsCount)))))

  function submit() {
    if (!passes([[total.value < 1, '请选择商品']])) return
    seriesLines.set(chosen.value.map(({ actGoodsId, goodsCount }) => ({ actGoodsId, goodsCount })))
    draft.handedOn = true
    openPage('/sfa/pages/placeOrder/orderDetail', { type: 0, newV7: true })
  }

  return { list: { ...list, restartKeepingRows }, draft, total, amount, submit }
}
