import { computed, ref } from 'vue'
import { usePage } from '@/app/page'
import { showToast } from '@/app/ui'
import { useAction } from '@/common/action'
import { passes } from '@/common/checks'
import { exact } from '@/common/numbers'
import { useRecord } from '@/common/record'
import { loginUserId, ownUserId } from '@/sfa/cart/buyer'
import { checkSupplier, type CartGoods } from '@/sfa/cart/calls'
import { useCart, type CountChange } from '@/sfa/cart/cart'
import { readPromotionGoods, type PromotionGoodsRow } from './calls'

const actId = 2
const overQuota = '商品数量超过可购买总数'

export const cartGoodsOf = (row: PromotionGoodsRow): CartGoods => ({
  goodsSku: row.goods_sku,
  goodsName: row.goods_name,
  actGoodsId: row.actGoodsId,
})

/** A limited promotion, bought within a quota: for the shop that the address names, else for the user. */
export function usePromotion() {
  const { query, openPage } = usePage<{ id: string; userId: string; dealerId: string }>()
  const buyer = () =>
    query.userId && query.dealerId
      ? { userId: query.userId, dealerId: query.dealerId }
      : { userId: loginUserId(), dealerId: ownUserId() }
  const named = query.id ? { id: query.id } : {}

  async function load() {
    const rows = await readPromotionGoods({ ...buyer(), ...named })
    return rows.length ? rows : undefined
  }
  const goods = useRecord(load, { reloadOnShow: true })
  const rows = computed(() => goods.data.value ?? [])
  const facts = computed<PromotionGoodsRow>(() => rows.value[0] ?? {})
  const quota = computed(() =>
    Math.max(0, exact(facts.value.max_num).minus(exact(facts.value.use_inventory)).toNumber()),
  )

  /** Each row alone is held to the quota; the order button sees to the total. */
  function limit(count: number, how: CountChange, row: CartGoods): number | undefined {
    if (count <= quota.value || (how === 'step' && count < cart.countOf(row))) return count
    showToast(overQuota)
    return how === 'typed' ? quota.value : undefined
  }
  const cart = useCart({ actId, buyer: () => buyer().dealerId, lazy: true, limit })

  /** All promotions share one cart: until it is emptied it may hold goods that this page does not show. */
  const notEmptied = ref(false)
  const emptyCart = async () => void (notEmptied.value = !(await cart.reset()))
  void emptyCart()

  const ordering = useAction()
  async function submit() {
    if (!(await cart.settled())) return
    await ordering.read({
      overlay: '加载中',
      load: () => Promise.all([checkSupplier(ownUserId()), cart.record.read()]),
      then() {
        if (cart.hasGoods() && passes([[cart.total.value > quota.value, overQuota]]))
          openPage('/sfa/pages/placeOrder/orderDetail', { type: actId, ...named, dealerId: buyer().dealerId })
      },
    })
  }
  const canOrder = computed(() => rows.value.length > 0 && cart.ready.value && !notEmptied.value)

  return { goods, rows, facts, quota, cart, notEmptied, emptyCart, canOrder, submit }
}
