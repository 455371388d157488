/*
 * Lets a shop put campaign batteries in a cart and take them to the order page. The goods record
 * yields the rows, their first row yields the quota, and the cart is held to that quota both while
 * counts change and when the order is submitted.
 */
import { computed } from 'vue'
import { usePage } from '@/app/page'
import { exact } from '@/common/values/numbers'
import { startPurchase } from '@/common/trade/purchase'
import { useRecord } from '@/common/records/record'
import { ownUserId } from '@/sfa/cart/buyer'
import type { CartGoods } from '@/sfa/cart/calls'
import { heldTo, useCampaignCart } from '@/sfa/cart/campaignCart'
import { readMarineGoods, type MarineGoodsRow } from './calls'

const actId = 3

export const cartGoodsOf = (row: MarineGoodsRow): CartGoods => ({
  goodsSku: row.goods_sku,
  goodsName: row.goods_name,
  actGoodsId: row.id,
})

/** A shop buys campaign batteries for itself, within one quota for all of them. */
export function useMarineOrder() {
  const { openPage } = usePage()

  // An empty list becomes undefined, so the record holds either rows or nothing.
  async function load() {
    const rows = await readMarineGoods()
    return rows.length ? rows : undefined
  }
  const goods = useRecord(load, { reloadOnShow: true })
  const rows = computed(() => goods.data.value ?? [])
  // The first row speaks for the whole campaign, because the quota is shared by all goods.
  const facts = computed<MarineGoodsRow>(() => rows.value[0] ?? {})
  // With 100 allowed and 30 ordered, 70 remain; with 120 ordered the result is 0, not -20.
  const quota = computed(() => Math.max(0, exact(facts.value.allNum).minus(exact(facts.value.xdNum)).toNumber()))

  const cart = useCampaignCart({
    actId,
    buyer: ownUserId,
    emptyWithoutList: true,
    ...heldTo(
      () => quota.value,
      () => `可用库存只有${quota.value}只~`,
    ),
  })

  function openOrder() {
    // For itself: an earlier order for a shop must not lend its buyer.
    startPurchase()
    openPage('/sfa/pages/placeOrder/orderDetail', { type: actId })
  }
  // While a cart change is under way, the tap does nothing.
  const submit = () => cart.changing.value || cart.order(ownUserId(), () => quota.value, openOrder)

  return { goods, rows, facts, quota, cart, submit }
}
