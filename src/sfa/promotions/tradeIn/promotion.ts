/*
 * Loads the goods of a promotion for one buyer, derives from the first row how many pieces that
 * buyer may still take, and ties a campaign cart to that number. The goods are read again when the
 * page shows, and the quota follows them.
 */
import { computed } from 'vue'
import { usePage } from '@/app/page'
import { shopName, usePurchase } from '@/common/trade/purchase'
import { exact } from '@/common/values/numbers'
import { useRecord } from '@/common/records/record'
import { loginUserId, ownUserId } from '@/sfa/cart/buyer'
import { heldTo, useCampaignCart } from '@/sfa/cart/campaignCart'
import { readPromotionGoods, type PromotionGoodsRow } from './calls'

const actId = 2

/** A limited promotion, bought within a quota: for the shop that the address names, else for the user. */
export function usePromotion() {
  const { query, openPage } = usePage<{ id: string; userId: string; dealerId: string }>()
  usePurchase({ shopName: query.dealerId && shopName.get() })
  // Both ids must be in the address. With one missing, the pair falls back to the user's own, so
  // ids of two buyers are never mixed.
  const buyer = () =>
    query.userId && query.dealerId
      ? { userId: query.userId, dealerId: query.dealerId }
      : { userId: loginUserId(), dealerId: ownUserId() }
  const named = query.id ? { id: query.id } : {}

  async function load() {
    const rows = await readPromotionGoods({ ...buyer(), ...named })
    // An empty reply counts as no record at all, not as a record without rows.
    return rows.length ? rows : undefined
  }
  const goods = useRecord(load, { reloadOnShow: true })
  const rows = computed(() => goods.data.value ?? [])
  const facts = computed<PromotionGoodsRow>(() => rows.value[0] ?? {})
  // A maximum of 10 with 4 bought leaves 6. With 12 bought it is 0, not -2.
  const quota = computed(() =>
    Math.max(0, exact(facts.value.max_num).minus(exact(facts.value.use_inventory)).toNumber()),
  )

  // The quota goes in as a function because the goods aren't read yet when the cart is made.
  const cart = useCampaignCart({ actId, buyer: () => buyer().dealerId, ...heldTo(() => quota.value) })

  const submit = () =>
    cart.order(
      ownUserId(),
      () => quota.value,
      () => openPage('/sfa/pages/placeOrder/orderDetail', { type: actId, ...named, dealerId: buyer().dealerId }),
    )

  return { goods, rows, facts, quota, cart, submit }
}
