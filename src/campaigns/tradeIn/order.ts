import { computed, watch } from 'vue'
import { usePage } from '@/app/page'
import { showToast } from '@/app/ui'
import { sameCode } from '@/common/values/codes'
import { exact, sum } from '@/common/values/numbers'
import { shopName, usePurchase } from '@/common/trade/purchase'
import { useRecord } from '@/common/records/record'
import { listIn } from '@/common/requests/reply'
import { ownUserId } from '@/sfa/cart/buyer'
import type { CartGoods } from '@/sfa/cart/calls'
import { overQuota, useCampaignCart } from '@/sfa/cart/campaignCart'
import type { CountChange } from '@/sfa/cart/cart'
import { checkCity, readGoods, type TradeInGoodsRow } from './calls'
import { levelsOf, type RewardLevel } from './levels'

const actId = 5

/** The cart knows these goods by their id in the campaign. */
export const cartGoodsOf = ({ id, goods_name }: TradeInGoodsRow): CartGoods => ({
  goodsSku: id || 0,
  goodsName: goods_name,
  actGoodsId: id || 0,
})

interface OrderQuery {
  id: string
  /** Of a shared link: the campaign's brand, and who shared it. */
  yjhxType: string
  yjhxUserId: string
  /** The shop that is ordered for; both or none. */
  userId: string
  dealerId: string
  dkxd: string
}

/** The order of a trade-in campaign: for the shop that the address names, else for the user. */
export function useTradeInOrder() {
  const { query, openPage } = usePage<OrderQuery>()
  usePurchase({ shopName: query.dealerId && shopName.get() })
  const { id, yjhxType: linkType, yjhxUserId: sharer } = query
  const dealerId = () => (query.userId && query.dealerId) || ownUserId()

  /** Nobody orders before it has passed. */
  const cityCheck = useRecord(async () => {
    if (sharer) await checkCity(sharer, id)
    return true
  })
  watch(cityCheck.state, state => state === 'refused' && showToast(cityCheck.problem.value))

  const goods = useRecord(() => readGoods(dealerId(), id), { reloadOnShow: true })
  const levels = computed<RewardLevel[]>(former => {
    const rows = listIn(goods.data.value?.list)
    // An empty list says nothing new of the goods.
    return goods.data.value && !rows.length ? (former ?? []) : levelsOf(rows)
  })
  const left = computed(() => Math.max(0, exact(goods.data.value?.countLeftTotal).toNumber()))

  /** A level's goods together are held to its quota; the order button sees to the total. */
  function exceedsQuota(changed: CartGoods, more: number) {
    const level = levels.value.find(({ rows }) =>
      rows.some(row => sameCode(cartGoodsOf(row).goodsSku, changed.goodsSku)),
    )
    const chosen = sum(...(level?.rows ?? []).map(row => cart.countOf(cartGoodsOf(row))))
    return level !== undefined && chosen.plus(more).gt(level.quota)
  }
  function limit(count: number, _how: CountChange, changed: CartGoods): number | undefined {
    if (!exceedsQuota(changed, count - cart.countOf(changed))) return count
    showToast(overQuota)
  }
  const isFull = (goods: CartGoods) => exceedsQuota(goods, 1)
  const cart = useCampaignCart({ actId, buyer: dealerId, emptyWithoutList: true, limit, isFull })

  const submit = () =>
    cart.changing.value ||
    cart.order(
      dealerId(),
      () => left.value,
      () => {
        openPage('/sfa/pages/placeOrder/orderDetail', {
          type: actId,
          ...(id && { id, dkxd: query.dkxd }),
          dealerId: dealerId(),
          ...(linkType && { yjhxType: linkType }),
        })
      },
    )

  return { cityCheck, goods, levels, left, cart, submit }
}
