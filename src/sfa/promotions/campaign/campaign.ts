/*
 * Joins the home campaign's progress, its goods and the cart that belongs to it into one state for
 * a page. Progress and goods reload on show; the cart's total decides whether `submit` may go on
 * to the confirm page.
 */
import { computed } from 'vue'
import { usePage } from '@/app/page'
import { sameCode } from '@/common/values/codes'
import { offerMembership } from '@/common/trade/offerMembership'
import { startPurchase } from '@/common/trade/purchase'
import { useRecord, type LoadedRecord } from '@/common/records/record'
import { hasPartner } from '@/common/session/roles'
import { ownUserId } from '@/sfa/cart/buyer'
import { useCart } from '@/sfa/cart/cart'
import { homeCampaignId, readCampaignGoods, readCampaignProgress, type CampaignProgress } from './calls'
import { fewestPieces, groupGoods } from './rules'

/** The home campaign with its goods and the user's own cart. */
export function useHomeCampaign() {
  const page = usePage()

  // A reply without progress keeps the figures that were shown before.
  const progress: LoadedRecord<CampaignProgress> = useRecord(
    async () => (await readCampaignProgress()) ?? progress.data.value,
    { reloadOnShow: true },
  )

  async function load() {
    const rows = await readCampaignGoods()
    return rows.length ? rows : undefined
  }
  const goods = useRecord(load, { reloadOnShow: true })
  const goodsByClass = computed(() => groupGoods(goods.data.value ?? []))

  const cart = useCart({
    actId: homeCampaignId,
    buyer: ownUserId,
    omit: ['goodsName', 'actGoodsId'],
    // A line counts only while its SKU is among the loaded goods, so none does before they arrive.
    counts: line => Boolean(goods.data.value?.some(row => sameCode(row.goodsSku, line.goodsSku))),
  })
  const tooFew = computed(() => cart.total.value < fewestPieces)

  async function submit() {
    // `tooFew` is read after the wait, so it judges the settled total: 2 pieces stop here, 3 go
    // on.
    if (!(await cart.settled()) || tooFew.value) return
    if (!hasPartner()) return offerMembership(page)
    // The cart is the user's own: the confirm page must not order that of a shop chosen earlier.
    startPurchase()
    page.openPage('/sfa/pages/placeOrder/orderDetail', { type: homeCampaignId })
  }

  return { progress, goods, goodsByClass, cart, tooFew, submit }
}
