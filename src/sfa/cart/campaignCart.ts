import { computed, ref } from 'vue'
import { showToast } from '@/app/ui'
import { useAction } from '@/common/records/action'
import { passes } from '@/common/forms/checks'
import { useKept } from '@/common/forms/draft'
import { checkSupplier, type CartGoods } from './calls'
import { useCart, type CartOptions } from './cart'

export const overQuota = '商品数量超过可购买总数'

/** A row as campaigns list their goods. */
export interface CampaignGoodsRow {
  goods_sku?: string | number
  goods_name?: string
  /** The goods' id within the campaign. */
  actGoodsId?: string | number
}

export const cartGoodsOf = (row: CampaignGoodsRow): CartGoods => ({
  goodsSku: row.goods_sku,
  goodsName: row.goods_name,
  actGoodsId: row.actGoodsId,
})

/** Holds each goods alone to the quota; the order button sees to the total. */
export const heldTo = (quota: () => number, problem = () => overQuota): Pick<CartOptions, 'limit' | 'isFull'> => ({
  limit(count, how) {
    if (count <= quota()) return count
    showToast(problem())
    return how === 'typed' ? quota() : undefined
  },
  isFull: (_goods, count) => count >= quota(),
})

/**
 * The cart of a campaign whose every visit starts with an empty one. Until it is emptied it may hold goods that the page
 * does not show: nothing is counted or ordered before.
 */
export function useCampaignCart(options: Omit<CartOptions, 'lazy'>) {
  // A reload is no new visit.
  const kept = useKept('campaign cart', { isEmptied: false })
  const cart = useCart({ ...options, lazy: !kept.isEmptied })
  const notEmptied = ref(false)
  async function empty() {
    kept.isEmptied = await cart.reset()
    notEmptied.value = !kept.isEmptied
  }
  if (!kept.isEmptied) void empty()

  const ordering = useAction()
  /** "立即抢购": `userId` must have a supplier, and the cart must hold something, within the quota. */
  async function order(userId: string, quota: () => number, then: () => unknown) {
    if (!(await cart.settled())) return
    await ordering.read({
      overlay: '加载中',
      load: () => Promise.all([checkSupplier(userId), cart.record.read()]),
      then: () => cart.hasGoods() && passes([[cart.total.value > quota(), overQuota]]) && then(),
    })
  }

  return { ...cart, notEmptied, empty, canOrder: computed(() => !cart.failed.value && !notEmptied.value), order }
}

export type CampaignCart = ReturnType<typeof useCampaignCart>
