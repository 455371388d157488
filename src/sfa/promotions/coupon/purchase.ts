/*
 * Runs the coupon purchase page: filters and keyword form the question of the goods list, the cart
 * holds what is chosen, and the campaigns give the hints. The buyer is fixed once from the address
 * and then used for every request, the cart and the pages opened from here. List and cart refer to
 * each other: a change in the cart may refresh the list, and loading the list rereads the cart.
 */
import { computed, shallowReactive, shallowRef, toRefs } from 'vue'
import { usePage } from '@/app/page'
import { usePurchase } from '@/common/trade/purchase'
import { useKept } from '@/common/forms/draft'
import { usePagedList } from '@/common/records/pagedList'
import { quietly } from '@/common/requests/quietly'
import { activityName } from '@/common/trade/tradeIn'
import { loginUserId, ownUserId, shopId } from '@/sfa/cart/buyer'
import { useCart } from '@/sfa/cart/cart'
import { noChoice } from '@/sfa/goods/filter'
import { optionTypes, readCouponCampaigns, readCouponGoods, readGoodsOptions, type CouponCampaigns } from './calls'
import { couponHints } from './hints'

const actId = 6

/** The purchase that earns shop coupons: for the shop that the address names, else the user's own. */
export function useCouponPurchase() {
  usePurchase()
  const { query, openPage, onShow } = usePage<{ userId: string; sfaUserId: string }>()
  // Both ids must be there. With only one, the purchase falls back to the user's own ids, so that
  // the two never name different buyers.
  const shop = query.userId && query.sfaUserId ? { userId: query.userId, sfaUserId: query.sfaUserId } : undefined
  // Functions, so the user's own ids are looked up at each use rather than once at setup.
  const userId = () => shop?.userId ?? loginUserId()
  const sfaUserId = () => shop?.sfaUserId ?? ownUserId()
  /** 1 for a shop, 2 for oneself. */
  const buyerKind = shop ? 1 : 2

  const filters = useKept('search', { keyWord: '', choice: noChoice })
  const { keyWord: keyword, choice } = toRefs(filters)
  const options = shallowReactive<Record<keyof typeof optionTypes, string[]>>({ model: [], brand: [], series: [] })
  const campaigns = shallowRef<CouponCampaigns>()

  const cart = useCart({
    actId,
    buyer: sfaUserId,
    by: 'actGoodsId',
    omit: ['goodsName'],
    // `list` is declared below, so this must not run during setup. An "upd" leaves the list alone;
    // any other operation refreshes it.
    changed(operation) {
      if (operation !== 'upd') void list.refresh()
    },
  })

  const list = usePagedList({
    limit: 999,
    filters,
    question: () => ({ ...choice.value, key: keyword.value }),
    async load(question, page, limit) {
      // At first the cart is on its way by itself.
      if (cart.ready.value) void quietly(cart.record.read())
      return readCouponGoods(userId(), question, page, limit)
    },
  })

  /** Also when a filter opens, for the lists that have not come. */
  function loadOptions() {
    // Only empty lists are asked for. A read that yields nothing leaves its list empty, so the
    // next call tries it again.
    for (const name of Object.keys(options) as (keyof typeof options)[])
      if (!options[name].length)
        void quietly(readGoodsOptions(userId(), optionTypes[name])).then(texts => texts && (options[name] = texts))
  }
  loadOptions()
  // An order uses up some of the remainders.
  onShow(async () => (campaigns.value = (await quietly(readCouponCampaigns(userId()))) ?? campaigns.value))

  function openTradeIn() {
    const { id, type } = campaigns.value?.yjhx || {}
    // The activity name is set for these two brands only; for others it stays as it was.
    if (type === 'Karsto' || type === 'ZV') activityName.set(`${type}以旧换新券奖励`)
    // Without a sales id neither id is passed on, rather than half a buyer.
    const buyer = sfaUserId() ? { userId: userId(), dealerId: sfaUserId() } : {}
    openPage('/activity/oldForNew/zds', { id, dkxd: buyerKind, ...buyer })
  }

  // A shop chosen elsewhere takes precedence over this page's buyer in the cart's submit, while
  // the confirm page gets the address's shop, or an empty id for oneself.
  const submit = () =>
    cart.submit(shopId() || sfaUserId(), () =>
      openPage('/sfa/pages/placeOrder/orderDetail', { type: actId, dealerId: shop?.sfaUserId ?? '', dkxd: buyerKind }),
    )

  const hints = computed(() => couponHints(campaigns.value))
  return { keyword, choice, options, loadOptions, hints, list, cart, openTradeIn, submit }
}
